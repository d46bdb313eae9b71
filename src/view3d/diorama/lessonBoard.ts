/** What was last written on the chalkboard of the classroom. */
export function paintLesson(): HTMLCanvasElement {
  // Setting width or height also wipes a canvas, so both come before any drawing.
  const canvas = document.createElement('canvas');
  canvas.width = 1024;
  canvas.height = 384;
  const context = canvas.getContext('2d');
  // Without a 2D context the caller still gets a canvas of full size, only blank.
  if (!context) return canvas;
  context.fillStyle = '#235b52';
  context.fillRect(0, 0, canvas.width, canvas.height);

  write(context, '#f4eed2', 28, 'SCIENCE  /  FIELD STUDIES', 45, 52);
  write(context, '#f4eed2', 21, 'Energy = work / time', 45, 112);
  write(context, '#f4eed2', 21, 'Observation  +  Evidence', 45, 163);
  write(context, '#f4eed2', 21, 'Measure, compare, explain', 45, 214);
  write(context, '#e2b17f', 18, 'A  /  B  /  C', 725, 340);

  context.lineWidth = 3;
  context.strokeStyle = '#e4d894';
  context.beginPath();
  context.moveTo(600, 285);
  context.lineTo(900, 285);
  // Lifts the chalk, so one stroke draws both axes with no line between them.
  context.moveTo(620, 320);
  context.lineTo(620, 90);
  context.stroke();

  context.strokeStyle = '#acc9e2';
  // Without a new path the second stroke would go over the axes in blue.
  context.beginPath();
  // The first lineTo of an empty path only sets its start. 288 pixels / 48 make 6 radians, just
  // short of a full wave.
  for (let x = 630; x <= 918; x += 2) context.lineTo(x, 220 - 65 * Math.sin((x - 630) / 48));
  context.stroke();
  return canvas;
}

function write(
  context: CanvasRenderingContext2D,
  chalk: string,
  size: number,
  text: string,
  x: number,
  y: number,
): void {
  context.fillStyle = chalk;
  context.font = `${size}px Georgia, serif`;
  context.fillText(text, x, y);
}
