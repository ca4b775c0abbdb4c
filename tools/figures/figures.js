// Loads and draws figures, effects and maps from their SVG and JSON files.
// The game's runtime does the same steps; this page is the reference for them.
const base = new URL('../../content/figures/', import.meta.url);
const detail = 3; // sheet pixels per unit, so that close-ups stay sharp
const cache = new Map();

const fetchOnce = (path, read) => {
  if (!cache.has(path)) cache.set(path, read(new URL(path, base)));
  return cache.get(path);
};
export const readJson = path => fetchOnce(path, async url => {
  const reply = await fetch(url);
  if (!reply.ok) throw new Error('missing: ' + path);
  return reply.json();
});
export const readPicture = (path, scale = detail) => fetchOnce(path, async url => {
  const image = new Image();
  image.src = url;
  await image.decode();
  const canvas = new OffscreenCanvas(image.width * scale, image.height * scale);
  canvas.getContext('2d').drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas;
});

// A sheet's picture times a colour; made once per colour.
const tinted = new Map();
function tintedPicture(picture, colour) {
  if (!colour) return picture;
  if (!tinted.has(picture)) tinted.set(picture, new Map());
  const copies = tinted.get(picture);
  if (!copies.has(colour)) {
    const copy = new OffscreenCanvas(picture.width, picture.height), c = copy.getContext('2d');
    c.drawImage(picture, 0, 0);
    if (colour === 'flash') { // the picture added onto itself: bright, and the ink lines stay
      c.globalCompositeOperation = 'lighter';
      c.drawImage(picture, 0, 0);
    } else {
      c.globalCompositeOperation = 'multiply';
      c.fillStyle = colour;
      c.fillRect(0, 0, copy.width, copy.height);
    }
    c.globalCompositeOperation = 'destination-in';
    c.drawImage(picture, 0, 0);
    copies.set(colour, copy);
  }
  return copies.get(colour);
}

// folder: "hero", "enemies/fox_blade", "effects/hit"; wear: names of skins, a later one wins
export async function loadFigure(folder, wear) {
  const figure = await readJson(folder + '/figure.json');
  const skeleton = figure.skeleton ? await readJson('skeletons/' + figure.skeleton + '.json') : figure;
  const parts = {};
  const worn = wear ?? figure.wear ?? [];
  const sheets = [...figure.sheets, ...worn.map(name => figure.skins[name])];
  for (const sheet of sheets) {
    const cells = await readJson(folder + '/' + sheet + '.json');
    const picture = await readPicture(folder + '/' + sheet + '.svg');
    for (const [name, cell] of Object.entries(cells)) parts[name] = { ...cell, picture };
  }
  const bones = (figure.skeleton ? [...skeleton.bones, ...figure.bones ?? []] : skeleton.bones).map(bone => ({ ...bone, ...(figure.place?.[bone.name] ?? {}) }));
  const clips = { ...(skeleton.clips ?? {}), ...(figure.clips ?? {}) };
  // A worn skin may bring its own way to move: with the style "long", run_long plays as run.
  const style = worn.map(name => figure.styles?.[name]).findLast(Boolean);
  for (const name of Object.keys(clips)) if (style && name + '_' + style in clips) clips[name] = clips[name + '_' + style];
  return { folder, parts, bones, order: figure.order ?? skeleton.order, scale: figure.scale ?? 1, clips };
}

const eases = {
  linear: u => u, hold: () => 0, in: u => u * u, out: u => 1 - (1 - u) * (1 - u),
  both: u => u * u * (3 - 2 * u), over: u => 1 + 2.7 * (u - 1) ** 3 + 1.7 * (u - 1) ** 2,
};
// keys: [time, value, (value,) ease], the ease leads from this key to the next
function valueAt(keys, time, count, rest) {
  if (!keys) return rest;
  let i = keys.findLastIndex(key => key[0] <= time);
  if (i < 0) i = 0;
  const from = keys[i], to = keys[i + 1];
  if (!to || time <= from[0]) return from.slice(1, 1 + count);
  const u = (eases[from[1 + count] ?? 'both'])((time - from[0]) / (to[0] - from[0]));
  return from.slice(1, 1 + count).map((value, n) => value + (to[1 + n] - value) * u);
}
function textAt(keys, time, rest) {
  if (!keys) return rest;
  const key = keys.findLast(k => k[0] <= time);
  return key ? key[1] : rest;
}

export function clipTime(clip, time) {
  return clip.loop ? time % clip.length : Math.min(time, clip.length);
}

// Two colours multiplied: a far limb's tint under the light of the map.
const mixed = new Map();
function lit(tint, light) {
  if (!tint || !light) return tint ?? light;
  const key = tint + light, parts = c => [1, 3, 5].map(i => parseInt(c.slice(i, i + 2), 16));
  if (!mixed.has(key)) mixed.set(key, '#' + parts(tint).map((v, i) => Math.round(v * parts(light)[i] / 255).toString(16).padStart(2, '0')).join(''));
  return mixed.get(key);
}

// options: x, y (the ground under the figure), scale, flip, angle, alpha, light (a colour), flash (just hit)
export function drawFigure(context, figure, clipName, time, options = {}) {
  const clip = figure.clips[clipName];
  time = clipTime(clip, time);
  const size = (options.scale ?? 1) * figure.scale;
  const places = { };
  const root = new DOMMatrix().translate(options.x ?? 0, options.y ?? 0)
    .rotate(options.angle ?? 0).scale(options.flip ? -size : size, size);
  for (const bone of figure.bones) {
    const track = clip.bones?.[bone.name] ?? {};
    const [angle] = valueAt(track.angle, time, 1, [0]);
    const [x, y] = valueAt(track.move, time, 2, [0, 0]);
    const [scaleX, scaleY] = valueAt(track.scale, time, 2, [1, 1]);
    places[bone.name] = (bone.parent ? places[bone.parent] : root)
      .translate(bone.x + x, bone.y + y).rotate((bone.angle ?? 0) + angle).scale(scaleX, scaleY);
  }
  for (const slot of figure.order) {
    const track = clip.slots?.[slot.slot] ?? {};
    const own = slot.part ?? slot.slot, name = textAt(track.part, time, own);
    const part = name && (figure.parts[name] ?? figure.parts[own]); // a figure may lack the exchanged part
    if (!part) continue;
    const [alpha] = valueAt(track.alpha, time, 1, [1]);
    if (alpha <= 0) continue;
    context.save();
    context.globalAlpha *= alpha * (options.alpha ?? 1);
    if (slot.blend === 'add') context.globalCompositeOperation = 'lighter';
    const m = places[slot.bone];
    context.transform(m.a, m.b, m.c, m.d, m.e, m.f);
    const [x, y, width, height] = part.cell, [pivotX, pivotY] = part.pivot;
    const picture = tintedPicture(part.picture, slot.blend === 'add' ? slot.tint : options.flash ? 'flash' : lit(slot.tint, options.light));
    context.drawImage(picture, x * detail, y * detail, width * detail, height * detail,
      x - pivotX, y - pivotY, width, height);
    context.restore();
  }
  return places;
}

export function shadow(context, x, y, width, colour = '#22201E') {
  context.save();
  context.globalAlpha = 0.3;
  context.fillStyle = colour;
  context.beginPath();
  context.ellipse(x, y, width, width * 0.2, 0, 0, 7);
  context.fill();
  context.restore();
}

// The hero stands in a ring of jade, so that he is found at once among sixty fighters.
export function heroRing(context, x, y, size = 1) {
  context.save();
  for (const [colour, width] of [['#1D6253', 9], ['#8AF0CC', 4]]) {
    context.strokeStyle = colour; context.lineWidth = width * size; context.globalAlpha = 0.75;
    context.beginPath(); context.ellipse(x, y, 66 * size, 17 * size, 0, 0, 7); context.stroke();
  }
  context.restore();
}

// maps/<name>/map.json: layers from back to front; each repeats sideways and moves at its own speed
export async function loadMap(name) {
  const map = await readJson('../maps/' + name + '/map.json');
  for (const layer of map.layers) layer.canvas = await readPicture('../maps/' + name + '/' + layer.picture + '.svg', 1);
  return map;
}
export function drawMap(context, map, camera, time, front) {
  for (const layer of map.layers) {
    if (!!layer.front !== !!front) continue;
    context.save();
    if (layer.blend === 'add') context.globalCompositeOperation = 'lighter';
    if (layer.count) drawSwarm(context, layer, camera, time);
    else if (layer.pieces) drawSpread(context, layer, camera, map.field);
    else if (!layer.speed && !layer.drift) { // as wide as the screen
      const [least, seconds, begun = 0] = layer.pulse ?? [1, 1];
      context.globalAlpha = least + (1 - least) * (0.5 + 0.5 * Math.sin(turn * (time / seconds + begun)));
      context.drawImage(layer.canvas, 0, 0, 1080, layer.canvas.height * 1080 / layer.canvas.width);
    }
    else {
      const width = layer.canvas.width, y = layer.y + (layer.sway ?? 0) * Math.sin(time * 0.8);
      const [least, seconds, begun = 0] = layer.pulse ?? [1, 1];
      context.globalAlpha = least + (1 - least) * (0.5 + 0.5 * Math.sin(turn * (time / seconds + begun)));
      for (let x = -wrap(camera * layer.speed + (layer.drift ?? 0) * time, width); x < 1080; x += width)
        context.drawImage(layer.canvas, Math.round(x), y);
    }
    context.restore();
  }
}

// Things that lie on the field, one in a cell. What lies where follows from the cell's numbers alone.
function drawSpread(context, layer, camera, field) {
  const { canvas, pieces, cell: [cellWidth, cellHeight], share, size: [least, most] } = layer;
  const width = canvas.width / pieces, height = canvas.height, left = camera - 540;
  for (let row = 0; row < Math.floor((field.bottom - field.top) / cellHeight); row++)
    for (let column = Math.floor(left / cellWidth) - 1; column <= Math.floor((left + 1080) / cellWidth) + 1; column++) {
      let mixed = (Math.imul(column, 73856093) ^ Math.imul(row, 19349663)) + 2654435769 >>> 0;
      const next = () => { // from 0 to 1
        mixed = (mixed ^ mixed << 13) >>> 0; mixed = (mixed ^ mixed >>> 17) >>> 0; mixed = (mixed ^ mixed << 5) >>> 0;
        return (mixed >>> 8) / 16777216;
      };
      next();
      if (next() >= share) continue;
      const which = Math.floor(next() * pieces), size = least + (most - least) * next(), x = (column + next()) * cellWidth - left;
      const y = Math.min(field.bottom - height * size / 2, Math.max(field.top + height * size / 2, field.top + (row + next()) * cellHeight));
      context.save();
      context.translate(x, y);
      context.scale(next() < 0.5 ? -size : size, size);
      context.drawImage(canvas, which * width, 0, width, height, -width / 2, -height / 2, width, height);
      context.restore();
    }
}

// Many small things from one drawing. Where each is follows from its number and the time alone.
const turn = 2 * Math.PI, margin = 80;
const wrap = (value, length) => ((value % length) + length) % length;
function drawSwarm(context, layer, camera, time) {
  const { canvas, band: [top, bottom], size: [least, most], move: [moveX, moveY], frames: [frames, cycle] = [1, 1] } = layer;
  const width = canvas.width / frames, height = canvas.height, alpha = layer.alpha ?? 1;
  for (let i = 1; i <= layer.count; i++) {
    const [a, b, c, d] = [0.7548777, 0.5698403, 0.6180340, 0.4142136].map(step => wrap(i * step, 1));
    const size = least + (most - least) * c; // larger ones are nearer, so they are quicker
    const [way, seconds] = layer.waver ?? [0, 1];
    const x = wrap(a * (1080 + 2 * margin) + moveX * size * time - camera * layer.speed, 1080 + 2 * margin) - margin
      + way * size * Math.sin(turn * (time / seconds + d));
    const along = wrap(b + moveY * size * time / (bottom - top), 1);
    const blink = layer.blink ? Math.sin(turn / 2 * (time / layer.blink + d)) ** 2 : 1;
    context.save();
    context.globalAlpha = alpha * blink * (moveY ? Math.min(1, 8 * along, 8 * (1 - along)) : 1); // soft at both ends of the band
    context.translate(x, top + along * (bottom - top));
    if (layer.spin) context.rotate(turn * (time / layer.spin * (i % 2 ? 1 : -1) + d));
    context.scale(size, size * (layer.flutter ? Math.cos(turn * (time / layer.flutter + c)) : 1));
    const frame = Math.floor(wrap(time / cycle + d, 1) * frames);
    context.drawImage(canvas, frame * width, 0, width, height, -width / 2, -height / 2, width, height);
    context.restore();
  }
}

// kind: the row of the table of damage numbers; age in seconds since the hit
const numberKinds = {
  hit: { size: 46, top: '#FFFDF4', low: '#F3E0B4' },
  critical_1: { size: 60, top: '#FFF0A8', low: '#F2A93B' },
  critical_2: { size: 68, top: '#FFD59A', low: '#F07A2E' },
  critical_3: { size: 76, top: '#FFB7A0', low: '#D8432E' },
  critical_4: { size: 84, top: '#FFFFFF', low: '#7FE8C4' },
  taken: { size: 40, top: '#FF9C8A', low: '#C8402F' },
  heal: { size: 40, top: '#D6FFF0', low: '#3FB498' },
};
export function drawNumber(context, kind, words, x, y, age) {
  const look = numberKinds[kind], big = look.size > 50;
  const pop = age < 0.07 ? 0.6 + age / 0.07 * (big ? 0.85 : 0.6) : age < 0.14 ? (big ? 1.45 : 1.2) - (age - 0.07) / 0.07 * (big ? 0.45 : 0.2) : 1;
  context.save();
  context.globalAlpha = Math.min(1, Math.max(0, (0.75 - age) / 0.2));
  context.translate(x + age * 26, y - 84 * (1 - (1 - Math.min(1, age / 0.6)) ** 2));
  context.transform(pop, 0, -0.14 * pop, pop, 0, 0);
  context.font = `900 ${look.size}px "Noto Serif CJK SC"`;
  context.textAlign = 'center';
  context.lineJoin = 'round';
  context.strokeStyle = '#22201E';
  context.lineWidth = look.size * 0.24;
  context.strokeText(words, 0, 0);
  const fill = context.createLinearGradient(0, -look.size * 0.75, 0, 0);
  fill.addColorStop(0.2, look.top); fill.addColorStop(0.85, look.low);
  context.fillStyle = fill;
  context.fillText(words, 0, 0);
  context.restore();
}
