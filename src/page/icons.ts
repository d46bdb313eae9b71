import {
  ArrowLeft,
  Ban,
  BookOpen,
  Bot,
  Castle,
  Check,
  ChevronsRight,
  Clapperboard,
  Compass,
  Crosshair,
  createElement,
  Eye,
  Flag,
  Focus,
  Gauge,
  type IconNode,
  Layers,
  LockKeyhole,
  LogOut,
  Map as MapIcon,
  MapPin,
  Maximize,
  Minimize,
  Minus,
  MoveRight,
  MoveUpRight,
  PanelLeft,
  Pause,
  Play,
  Plus,
  Radar,
  RotateCcw,
  RotateCw,
  Settings,
  Shield,
  Swords,
  TriangleAlert,
  Undo2,
  Users,
  UsersRound,
  Volume2,
  VolumeX,
  X,
  Zap,
} from 'lucide';

/** The icons of the page by name. A name that is missing here leaves the text beside it alone. */
const icons = new Map<string, IconNode>([
  ['arrow-left', ArrowLeft],
  ['ban', Ban],
  ['book-open', BookOpen],
  ['bot', Bot],
  ['castle', Castle],
  ['check', Check],
  ['chevrons-right', ChevronsRight],
  ['clapperboard', Clapperboard],
  ['compass', Compass],
  ['crosshair', Crosshair],
  ['eye', Eye],
  ['flag', Flag],
  ['focus', Focus],
  ['gauge', Gauge],
  ['layers', Layers],
  ['lock-keyhole', LockKeyhole],
  ['log-out', LogOut],
  ['map', MapIcon],
  ['map-pin', MapPin],
  ['maximize', Maximize],
  ['minimize', Minimize],
  ['minus', Minus],
  ['move-right', MoveRight],
  ['move-up-right', MoveUpRight],
  ['panel-left', PanelLeft],
  ['pause', Pause],
  ['play', Play],
  ['plus', Plus],
  ['radar', Radar],
  ['rotate-ccw', RotateCcw],
  ['rotate-cw', RotateCw],
  ['settings', Settings],
  ['shield', Shield],
  ['swords', Swords],
  ['triangle-alert', TriangleAlert],
  ['undo-2', Undo2],
  ['users', Users],
  ['users-round', UsersRound],
  ['volume-2', Volume2],
  ['volume-x', VolumeX],
  ['x', X],
  ['zap', Zap],
]);

/** Puts the drawing in the place of every `<i data-icon="name">`. */
export function iconify(root: ParentNode = document): void {
  for (const place of root.querySelectorAll<HTMLElement>('i[data-icon]')) {
    const icon = icons.get(place.dataset.icon ?? '');
    if (icon) place.replaceWith(createElement(icon, { class: 'icon', 'aria-hidden': 'true' }));
  }
}

/** A place for an icon in a button that is made by code; `iconify` draws it. */
export function iconPlace(name: string): HTMLElement {
  const place = document.createElement('i');
  place.dataset.icon = name;
  return place;
}
