import {
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  SphereGeometry,
  type Texture,
} from 'three';
import { type BoxRow, box, paint } from './boxes';

const GLOBE = { x: -7300, y: -6400 };

const ROOM: readonly BoxRow[] = [
  [0, 0, -3300, 24000, 20000, 80, '#a9aaa2'], // floor
  [0, -10000, 900, 24000, 80, 8400, '#f0e4c9'], // wall with the chalkboard
  [0, 10000, 900, 24000, 80, 8400, '#5da3ad'], // back wall
  [-12000, 0, 900, 80, 20000, 8400, '#c5e3ea'], // wall with the windows
  [12000, 0, 900, 80, 20000, 8400, '#bf8173'], // wall with the shelves
  [0, 0, 5150, 24000, 20000, 80, '#eeefe7'], // ceiling
  [0, -9910, 700, 10500, 70, 3500, '#397d70'], // chalkboard
  [0, -9840, -1100, 11000, 100, 90, '#b1b8ad'], // chalk ledge
  [7500, -9830, 1400, 2900, 100, 2300, '#d4a45e'], // pin board
  [GLOBE.x, GLOBE.y, -1320, 90, 90, 540, '#987c57'], // stand of the globe
  [GLOBE.x, GLOBE.y, -1570, 1100, 900, 80, '#c9ad7b'], // table of the globe
];

const BOOKS = ['#cf6855', '#3f8297', '#d6af55', '#648f69', '#a5759d'];

/** Builds the room around the table. Its axes are the battlefield's: the windows on the side of the sun. */
export function furnish(room: Object3D, lesson: Texture): void {
  place(room, ROOM);
  for (let row = 0; row < 3; row++) place(room, shelf(row));
  for (let i = 0; i < 4; i++) place(room, windowFrame(-6200 + 3800 * i));
  for (let row = 0; row < 3; row++) {
    for (let column = 0; column < 4; column++) place(room, desk(-7800 + 4800 * column, 1000 + 2800 * row));
  }
  const globe = new Mesh(new SphereGeometry(510, 20, 14), paint('#508fa4'));
  globe.position.set(GLOBE.x, GLOBE.y, -640);
  room.add(globe, lessonBoard(lesson));
}

function place(room: Object3D, items: readonly BoxRow[]): void {
  for (const [x, y, z, w, d, h, color] of items) box(room, x, y, z, w, d, h, color, false);
}

function shelf(row: number): BoxRow[] {
  const z = 1250 * row;
  const books = Array.from({ length: 8 }, (_, i): BoxRow => {
    const x = 9650 + 650 * (i % 2);
    const y = 4700 + 750 * Math.floor(i / 2);
    return [x, y, z - 1650, 220, 500, 720, BOOKS[i % BOOKS.length]];
  });
  return [[10300, 6000, z - 2100, 2400, 3600, 90, '#cfad7a'], ...books];
}

function windowFrame(y: number): BoxRow[] {
  return [
    [-11900, y, 1000, 100, 2900, 4400, '#f8ffff'],
    [-11800, y, 1000, 110, 70, 4400, '#becbc8'],
    [-11800, y, 1100, 110, 2900, 80, '#b4c4c3'],
  ];
}

function desk(x: number, y: number): BoxRow[] {
  return [
    [x, y, -1400, 2500, 1500, 120, '#c89e63'],
    [x, y + 1000, -1700, 1200, 900, 140, '#548eac'],
    [x, y + 1380, -1080, 1200, 120, 1250, '#548eac'],
    [x - 920, y, -2350, 100, 100, 1800, '#777e7a'],
    [x + 920, y, -2350, 100, 100, 1800, '#777e7a'],
  ];
}

/** Stands just in front of the chalkboard and can be read from the desks. */
function lessonBoard(map: Texture): Mesh {
  const board = new PlaneGeometry(10300, 3350).rotateX(Math.PI / 2).rotateZ(Math.PI);
  const mesh = new Mesh(board, new MeshBasicMaterial({ map, side: DoubleSide }));
  mesh.position.set(0, -9800, 700);
  return mesh;
}
