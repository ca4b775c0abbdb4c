#!/usr/bin/env python3
"""Turns poses into the clips of a skeleton or a figure.

    pose.py content/figures/skeletons/human.poses.json content/figures/skeletons/human.json
    pose.py content/figures/enemies/fox_blade/poses.json content/figures/enemies/fox_blade/figure.json

A pose says where hips, hands and feet are, in units from the ground between the feet, and how
body, head and blade are turned, seen from outside. What a pose leaves out stays as in the pose
before. The program finds the angles of arms and legs, keeps planted feet planted, lets hair and
cloth swing behind, and writes the clips into the second file.

    "hips": [x, y, angle]     moved from the rest place; a single number is an angle alone
    "hand": [x, y, angle]     the near hand and its weapon: 0 points forward, -90 up
    "grip": 46                the far hand holds the weapon too, so far from the near one; null lets go
    "foot_near": [x, y, angle]
    "like": "stand"           starts from a pose under "named"
    "ease": "in"              how this pose leads to the next
    "wind": -320              (of a clip) pushes hair and cloth back; run needs about -1500
    "bones": {"body": {...}}  (of a clip) tracks that are taken over as they are, as "slots" are
    "borrow": ["death_01"]    takes clips over from the skeleton's own poses
"""
import json, math, os, sys

skeletons = os.path.join(os.path.dirname(os.path.abspath(__file__)), '../../content/figures/skeletons')
STEP = 1 / 60
EASE = dict(linear=lambda u: u, hold=lambda u: 0, both=lambda u: u*u*(3-2*u), out=lambda u: 1-(1-u)**2,
            over=lambda u: 1+2.7*(u-1)**3+1.7*(u-1)**2)
EASE['in'] = lambda u: u*u

def turn(angle, x, y):
    c, s = math.cos(math.radians(angle)), math.sin(math.radians(angle))
    return c*x - s*y, s*x + c*y

def near(angle, old):
    return angle + 360 * round((old - angle) / 360)

def at(keys, time, field):
    """The value of one field of the poses at a time, eased; lists number by number."""
    keys = [k for k in keys if field in k]
    if not keys: return None
    before = [k for k in keys if k['time'] <= time + 1e-6]
    a = before[-1] if before else keys[0]
    after = [k for k in keys if k['time'] > a['time']]
    if not after or not before: return a[field]
    b = after[0]
    u = EASE[a.get('ease', 'both')]((time - a['time']) / (b['time'] - a['time']))
    mix = lambda p, q: p + (q - p) * u
    return [mix(p, q) for p, q in zip(a[field], b[field])] if isinstance(a[field], list) else mix(a[field], b[field])

class Rig:
    def __init__(self, skeleton, place, cloth):
        self.bones = [{**b, **place.get(b['name'], {})} for b in skeleton['bones']]
        self.byName = {b['name']: b for b in self.bones}
        self.reach, self.cloth = skeleton.get('reach', {}), {**skeleton.get('cloth', {}), **cloth}
        self.ends = {r[k] for r in self.reach.values() for k in ('upper', 'lower', 'end') if k in r}

    def joint(self, name, turned, moved):
        """Place and world angle of a bone, from the world angles and moves of those above it."""
        bone = self.byName[name]
        x, y = bone['x'], bone['y']
        dx, dy = moved.get(name, (0, 0))
        if not bone.get('parent'): return x + dx, y + dy
        px, py = self.joint(bone['parent'], turned, moved)
        ox, oy = turn(turned[bone['parent']], x + dx, y + dy)
        return px + ox, py + oy

    def grip(self, poses, time):
        """How far from the near hand the far one holds the weapon, or None."""
        keys = [k for k in poses if 'grip' in k]
        before = [k for k in keys if k['time'] <= time + 1e-6]
        if not before or before[-1]['grip'] is None: return None
        after = [k for k in keys if k['time'] > before[-1]['time']]
        return before[-1]['grip'] if after and after[0]['grip'] is None else at(keys, time, 'grip')

    def shaft(self, grip, turned, moved):
        x, y = self.joint('weapon', turned, moved)
        dx, dy = turn(turned['weapon'], grip, 0)
        return [x + dx, y + dy]

    def solve(self, poses, time, old):
        """World angles of all bones at a time."""
        turned, moved = {}, {}
        def place(bones):
            for bone in bones:
                name, parent = bone['name'], bone.get('parent')
                if name in self.ends or name in turned or parent and parent not in turned: continue
                value = at(poses, time, name)
                if isinstance(value, list): moved[name], turned[name] = value[:2], value[2]
                else: turned[name] = value if value is not None else turned[parent] if parent else 0
        place(self.bones)
        grip = self.grip(poses, time)
        for field, reach in self.reach.items():
            target = at(poses, time, field) or reach['rest']
            if field == 'hand_far' and grip is not None: target = self.shaft(grip, turned, moved)
            self.stretch(reach, target, turned, moved, old)
        place(self.bones) # what hangs on a hand or a foot
        return turned, moved

    def stretch(self, reach, target, turned, moved, old):
        """Bends an arm or a leg so that its end comes to the target."""
        upper, lower = reach['upper'], reach['lower']
        x, y = self.joint(upper, turned, moved)
        low = self.byName[lower]
        a = math.hypot(low['x'], low['y'])
        end = self.byName[reach.get('end', 'weapon')] # the far hand reaches as far as the near one
        b = math.hypot(end['x'], end['y'])
        dx, dy = target[0] - x, target[1] - reach.get('ground', 0) - y
        far = max(abs(a - b) + 1, min(a + b - 0.3, math.hypot(dx, dy)))
        toward = math.degrees(math.atan2(-dx, dy))
        bend = math.degrees(math.acos(max(-1, min(1, (a*a + far*far - b*b) / (2*a*far)))))
        side = 1 if reach['bend'] == 'back' else -1
        if len(target) > 3 and target[3]: side = -side
        turned[upper] = near(toward + side * bend, old.get(upper, 0))
        ex, ey = turn(turned[upper], 0, a)
        tx, ty = turn(toward, 0, far)
        turned[lower] = near(math.degrees(math.atan2(-(tx-ex), ty-ey)), old.get(lower, turned[upper]))
        if 'end' in reach: turned[reach['end']] = target[2] if len(target) > 2 else 0

def thin(keys, slack):
    """Drops the keys that a straight line between their neighbours replaces."""
    if len(keys) < 3: return keys
    a, b = keys[0], keys[-1]
    worst, index = 0, 0
    for i, k in enumerate(keys[1:-1], 1):
        u = (k[0]-a[0]) / (b[0]-a[0])
        gap = max(abs(k[n] - a[n] - (b[n]-a[n])*u) for n in range(1, len(k)))
        if gap > worst: worst, index = gap, i
    if worst <= slack: return [a, b]
    return thin(keys[:index+1], slack)[:-1] + thin(keys[index:], slack)

def make(rig, clip, named):
    poses, last = [], {}
    for pose in clip['poses']:
        pose = {**named.get(pose.get('like'), {}), **pose}
        poses.append(pose)
    length, loop = clip['length'], clip.get('loop', False)
    count = max(2, round(length / STEP))
    times = [length * i / count for i in range(count + 1)]
    bones = {b['name']: {} for b in rig.bones}
    # Arms and body: a key at each pose, turned in angles, so that hands swing in arcs.
    keyed, old = {}, {}
    for pose in poses:
        turned, moved = rig.solve(poses, pose['time'], old)
        old = turned
        for bone in rig.bones:
            name, parent = bone['name'], bone.get('parent')
            angle = turned[name] - (turned[parent] if parent else 0)
            track = keyed.setdefault(name, [])
            if track: angle = near(angle, track[-1][1])
            else: angle = near(angle, 0)
            track.append([pose['time'], angle, pose.get('ease', 'both')])
            if name in moved: bones[name].setdefault('move', []).append([pose['time'], *moved[name], pose.get('ease', 'both')])
    # Legs: found anew in each frame, so that feet stay where they stand.
    legs = {r[k] for r in rig.reach.values() if r.get('planted') for k in ('upper', 'lower', 'end') if k in r}
    baked, old, frames = {name: [] for name in legs}, {}, []
    for time in times:
        turned, moved = rig.solve(poses, time, old)
        old = turned
        for name in legs:
            angle = turned[name] - turned[rig.byName[name]['parent']]
            if baked[name]: angle = near(angle, baked[name][-1][1])
            else: angle = near(angle, 0)
            baked[name].append([time, angle])
        frames.append((turned, moved))
    def angleAt(name, time):
        keys = keyed[name]
        i = max([n for n, k in enumerate(keys) if k[0] <= time + 1e-6] or [0])
        if i + 1 >= len(keys): return keys[i][1]
        u = EASE[keys[i][2]]((time - keys[i][0]) / (keys[i+1][0] - keys[i][0]))
        return keys[i][1] + (keys[i+1][1] - keys[i][1]) * u
    # The far arm follows a weapon that it holds too, frame by frame.
    if any('grip' in pose for pose in poses):
        reach, old = rig.reach['hand_far'], {}
        arm = [reach['upper'], reach['lower']]
        for name in arm: baked[name] = []
        for time, (_, moved) in zip(times, frames):
            grip, turned = rig.grip(poses, time), {}
            for bone in rig.bones: turned[bone['name']] = turned.get(bone.get('parent'), 0) + angleAt(bone['name'], time)
            if grip is not None: rig.stretch(reach, rig.shaft(grip, turned, moved), turned, moved, old)
            old = turned
            for name in arm: baked[name].append([time, turned[name] - turned[rig.byName[name]['parent']]])
    # Hair and cloth: a weight on a string, dragged by its root and by the wind.
    for name, cloth in rig.cloth.items():
        parent = rig.byName[name]['parent']
        path, above = [], []
        for time, (turned, moved) in zip(times, frames):
            path.append(rig.joint(name, turned, moved))
            above.append(turned[parent])
        wind = clip.get('wind', 0) * cloth.get('light', 1)
        angle, speed, out = cloth.get('rest', 0) + math.degrees(math.atan2(-wind, 1000)), 0, []
        low, high = cloth.get('range', [-150, 150])
        # A loop runs until it meets itself; any other clip begins with cloth that has come to rest.
        for i in list(range(count)) * 3 + list(range(count + 1)) if loop else [0] * 90 + list(range(count + 1)):
            if i == 0: out = []
            elif abs(angle - out[-1][1] - above[i-1]) > 30: # it swings over, and never jumps
                angle = out[-1][1] + above[i-1] + math.copysign(30, angle - out[-1][1] - above[i-1])
            out.append([times[i], angle - above[i]])
            if i == count: break
            j, k = (i-1) % count if loop else max(0, i-1), i+1
            ax = (path[k][0] - 2*path[i][0] + path[j][0]) / STEP**2 if 0 < i or loop else 0
            ay = (path[k][1] - 2*path[i][1] + path[j][1]) / STEP**2 if 0 < i or loop else 0
            ax, ay = (max(-6000, min(6000, v)) * 0.5 for v in (ax, ay))
            gust = wind * (1 + 0.35 * math.sin(2*math.pi*(2 if length > 0.5 else 1)*times[i]/length))
            for part in range(4):
                r = math.radians(angle - cloth.get('rest', 0))
                pull = (-(1000 - ay) * math.sin(r) + (ax - gust) * math.cos(r)) / cloth['length']
                speed += (math.degrees(pull) - cloth.get('drag', 7) * speed) * STEP / 4
                angle += speed * STEP / 4
            drop = (-4 - cloth.get('thick', 0) - path[i][1]) / cloth['length'] / 1.3 # cloth lies on the ground, not in it
            if math.cos(math.radians(angle)) > drop:
                flat = math.degrees(math.acos(max(-1, min(1, drop))))
                side = -1 if above[i] + high < flat or angle < -20 else 1
                angle, speed = side * flat, speed * 0.3
            if not low < angle - above[i] < high:
                angle = above[i] + max(low, min(high, angle - above[i])); speed *= 0.3
        if loop:
            gap = out[-1][1] - out[0][1]
            out = [[t, a - gap * t / length] for t, a in out]
        baked[name] = out
    for name in bones:
        if name in baked:
            keys = [[k[0], k[1], 'linear'] for k in thin(baked[name], 1.2)]
        else: keys = keyed[name]
        if any(abs(k[1]) > 0.05 for k in keys): bones[name]['angle'] = keys
    neat = lambda v: round(v, 3) if isinstance(v, float) else v
    result = dict(length=length, loop=loop)
    if clip.get('events'): result['events'] = clip['events']
    if clip.get('slots'): result['slots'] = clip['slots']
    result['bones'] = {}
    for name, tracks in bones.items():
        for kind, keys in tracks.items():
            if kind == 'move' and not any(abs(k[1]) + abs(k[2]) > 0.05 for k in keys): continue
            if all(k[1:-1] == keys[0][1:-1] for k in keys): keys = keys[:1]
            keys = [[round(k[0], 3), *(round(v, 1) for v in k[1:-1]), *([k[-1]] if k[-1] != 'both' else [])] for k in keys]
            result['bones'].setdefault(name, {})[kind] = keys
    for name, tracks in clip.get('bones', {}).items(): result['bones'].setdefault(name, {}).update(tracks)
    return result

def text(value, depth=0):
    """JSON with one bone, slot or part a line."""
    pad = '  ' * depth
    flat = json.dumps(value, ensure_ascii=False)
    if not isinstance(value, (dict, list)) or len(flat) < 110 and depth > 1 or depth >= 5: return flat
    if isinstance(value, list):
        if not any(isinstance(v, dict) for v in value): return flat
        return '[\n' + ',\n'.join(pad + '  ' + text(v, depth + 1) for v in value) + '\n' + pad + ']'
    return '{\n' + ',\n'.join(f'{pad}  {json.dumps(k)}: {text(v, depth + 1)}' for k, v in value.items()) + '\n' + pad + '}'

def main(source, target):
    poses, figure = json.load(open(source)), json.load(open(target))
    skeleton = figure
    if figure.get('skeleton'):
        skeleton = json.load(open(os.path.join(skeletons, figure['skeleton'] + '.json')))
    if skeleton is not figure: skeleton['bones'] += figure.get('bones', [])
    rig = Rig(skeleton, figure.get('place', {}), figure.get('cloth', {}))
    figure['clips'] = {name: make(rig, clip, poses.get('named', {})) for name, clip in poses['clips'].items()}
    if poses.get('borrow'): # clips of the skeleton, solved anew for this figure's proportions and cloth
        shared = json.load(open(os.path.join(skeletons, figure['skeleton'] + '.poses.json')))
        for name in poses['borrow']: figure['clips'][name] = make(rig, shared['clips'][name], {**shared['named'], **poses.get('named', {})})
    open(target, 'w').write(text(figure) + '\n')

if __name__ == '__main__': main(*sys.argv[1:])
