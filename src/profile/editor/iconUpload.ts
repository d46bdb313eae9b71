/*
 * Turns a picture file into a small square JPEG data address for use as an icon. `iconChooser`
 * builds the file field and hands the picked file to its caller; `uploadIcon` takes a file through
 * reading, cropping, scaling and cleaning. Meanwhile `editor.cancel` holds the way out, and since
 * reading is asynchronous, the run may have ended before the picture is there.
 */
import { newElement } from '../../page/newElement';
import { cleanIcon } from '../../rules/loadout/cleanLoadout';
import type { EditorScreen } from './editorScreen';
import { cropPanel, drawOnWhite } from './iconCrop';

const TYPES = ['image/png', 'image/jpeg', 'image/webp'];
const LARGEST_FILE = 2 * 1024 * 1024;
const LONGEST_SIDE = 4096;

const ICON_SIDE = 48;
const ICON_QUALITY = 0.65;

/** The icon, and what asks for another picture. */
export function iconChooser(
  icon: string | null,
  disabled: boolean,
  choose: (file: File) => void,
): HTMLElement {
  const label = '上传个人图标';
  const shown = newElement('img', { alt: '个人阵营图标', hidden: icon === null, src: icon ?? '' });
  const chooser = newElement('input', { type: 'file', accept: TYPES.join(), disabled });
  chooser.setAttribute('aria-label', label);
  chooser.addEventListener('change', () => {
    const file = chooser.files?.[0];
    if (file) choose(file);
  });
  return newElement(
    'label',
    { className: 'icon-chooser', title: label },
    shown,
    newElement('span', {}, label),
    chooser,
  );
}

/**
 * Makes an icon of a picture that the player has chosen, in the place of `page`. `done` comes once, with nothing when
 * he gave up or the picture was of no use.
 */
export function uploadIcon(
  editor: EditorScreen,
  page: HTMLElement,
  file: File,
  done: (icon: string | null) => void,
): void {
  let panel: HTMLElement | null = null;
  let finished = false;
  // Success, giving up and failure all end here. Later calls return at once, so `done` can't run
  // twice. `panel` is still null when the end comes before the picture was read.
  const finish = (icon: string | null) => {
    if (finished) return;
    finished = true;
    panel?.remove();
    page.hidden = false;
    editor.cancel = () => {};
    done(icon);
  };
  editor.cancel = () => finish(null);
  editor.say('');
  const crop = (picture: HTMLImageElement) => {
    // Cancelled while the file was being read: going on would hide the page again, with no
    // `finish` left to show it.
    if (finished) return;
    panel = cropPanel(picture, (canvas) => {
      if (!canvas) {
        finish(null);
        return;
      }
      const icon = cleanIcon(encodeIcon(canvas));
      // A refused icon leaves the panel open, so the player can try a smaller area.
      if (icon) finish(icon);
      else editor.say('图片内容过大，请缩小裁切区域后重试');
    });
    page.hidden = true;
    page.after(panel);
  };
  readPicture(file).then(crop, () => {
    if (finished) return;
    finish(null);
    // Said after `finish`, so that nothing `done` writes to the status replaces it.
    editor.say('请选择不超过2MB、边长不超过4096的图片');
  });
}

/** Browsers decode a picture when it is first drawn: until then its size costs nothing. */
async function readPicture(file: File): Promise<HTMLImageElement> {
  if (!TYPES.includes(file.type) || file.size > LARGEST_FILE) throw new Error('Unusable picture file');
  const picture = new Image();
  picture.src = await dataAddress(file);
  // Setting the handlers after `src` misses nothing, as the load event comes in a later task.
  await new Promise((loaded, failed) => {
    picture.onload = loaded;
    picture.onerror = failed;
  });
  if (Math.max(picture.naturalWidth, picture.naturalHeight) > LONGEST_SIDE)
    throw new Error('Picture too large');
  return picture;
}

function dataAddress(file: File): Promise<string> {
  return new Promise((loaded, failed) => {
    const reader = new FileReader();
    reader.onload = () => loaded(String(reader.result));
    reader.onerror = failed;
    reader.readAsDataURL(file);
  });
}

function encodeIcon(cropped: HTMLCanvasElement): string {
  const canvas = newElement('canvas', { width: ICON_SIDE, height: ICON_SIDE });
  // JPEG has no alpha, and clear pixels would turn black in it.
  drawOnWhite(canvas, cropped, 0, 0, cropped.width);
  return canvas.toDataURL('image/jpeg', ICON_QUALITY);
}
