"""Snowy pass: sharp peaks, cliffs with a rope bridge, prayer flags, snow in two sizes."""
import random
from shapes import *

def crag(x, w, h, base, rock, shade, snow, snow_shade, seed):
    """A sharp mountain with a cap of snow; each seed gives another one."""
    r = random.Random(seed); k = lambda v: r.uniform(-v, v)
    tip = (x + k(0.08)*w, base - h)
    def side(way): # from the tip down to the foot
        return [tip, (x + way*w*(0.09+k(0.02)), base - h*(0.83+k(0.03))), (x + way*w*(0.14+k(0.02)), base - h*(0.66+k(0.03))),
                (x + way*w*(0.25+k(0.03)), base - h*(0.45+k(0.04))), (x + way*w*(0.34+k(0.03)), base - h*(0.22+k(0.03))), (x + way*w*0.5, base)]
    left, right = side(-1), side(1)
    ridge = [tip, (x + w*0.03, base - h*0.8), (x - w*0.05, base - h*0.62), (x + w*0.05, base - h*0.42), (x - w*0.02, base - h*0.2), (x + w*0.04, base)]
    out = path(polygon(left[::-1] + right[1:]), rock) + path(polygon(right + ridge[::-1]), shade)
    edge = [(left[2][0], left[2][1]), (x - w*0.09, base - h*0.58), (x - w*0.06, base - h*0.69), (x - w*0.015, base - h*0.5), (x + w*0.03, base - h*0.66),
            (x + w*0.075, base - h*0.56), (x + w*0.1, base - h*0.68), (right[2][0], right[2][1])]
    out += path(polygon([tip, left[1]] + edge + [right[1]]), snow)
    return out + path(polygon([tip, ridge[1], (x - w*0.02, base - h*0.66), edge[4], edge[5], edge[6], edge[7], right[1]]), snow_shade)

def cliff(x, top, w, foot, seed):
    """A wall of rock with snow on its ledges."""
    r = random.Random(seed); k = lambda v: r.uniform(-v, v)
    height = foot - top
    wall = [(x-w/2, top), (x-w*0.47+k(8), top+height*0.22), (x-w*0.53+k(10), top+height*0.3), (x-w*0.5+k(8), top+height*0.6), (x-w*0.58, foot),
            (x+w*0.58, foot), (x+w*0.5+k(8), top+height*0.62), (x+w*0.54+k(8), top+height*0.34), (x+w*0.46+k(8), top+height*0.25), (x+w/2, top)]
    out = path(polygon(wall), 'url(#cliff)')
    out += path(polygon([(x+w*0.12, top), (x+w*0.06, top+height*0.3), (x+w*0.2, top+height*0.5), (x+w*0.14, foot)] + wall[5:]), 'url(#cliff_shade)')
    for dx, dy, lw in [(-0.28, 0.2, 0.3), (0.3, 0.3, 0.26), (-0.3, 0.5, 0.24), (0.1, 0.44, 0.2)]:
        ax, ay, half = x + dx*w, top + dy*height, lw*w/2
        out += path(f'M{n(ax-half)},{n(ay)} C{n(ax-half*0.4)},{n(ay-9)} {n(ax+half*0.4)},{n(ay-9)} {n(ax+half)},{n(ay)} L{n(ax+half*0.5)},{n(ay+6)} L{n(ax)},{n(ay+2)} L{n(ax-half*0.4)},{n(ay+9)} Z', '#EAF0F4')
    hang = [(x+w*0.53, top+4)]
    for i in range(7): hang += [(x + w*(0.5 - i*0.155), top + r.uniform(14, 34)), (x + w*(0.42 - i*0.155), top + r.uniform(4, 12))]
    out += path(f'M{n(x-w*0.55)},{top+6} C{n(x-w*0.5)},{top-20} {n(x-w*0.1)},{top-26} {n(x)},{top-22} C{n(x+w*0.2)},{top-26} {n(x+w*0.52)},{top-18} {n(x+w*0.54)},{top+4} L' +
                ' L'.join(f'{n(a)},{n(b)}' for a, b in hang) + ' Z', '#F2F6F8')
    return out

def bridge(left, right, y, sag):
    """Two ropes, planks, and posts at both ends."""
    rope = lambda height: f'M{left},{n(y-height)} C{n(left+(right-left)*0.3)},{n(y-height+sag)} {n(left+(right-left)*0.7)},{n(y-height+sag)} {right},{n(y-height)}'
    at = lambda t: (left + (right-left)*t, y + sag*0.75 * 4*t*(1-t))
    planks, hangers = '', ''
    steps = round((right - left) / 16)
    for i in range(1, steps):
        px, py = at(i/steps)
        planks += f'M{n(px)},{n(py-4)} L{n(px)},{n(py+5)} '
        if i % 2: hangers += f'M{n(px)},{n(py)} L{n(px)},{n(py-34)} '
    return (line(hangers, '#8C8790', 2) + line(rope(34), '#7B7078', 4) + line(planks, '#96777A', 9) + line(rope(0), '#7B7078', 4) +
            line(f'M{left},{y+8} L{left},{y-50} M{right},{y+8} L{right},{y-50}', '#7A5F62', 9))

def flags(x1, y1, x2, y2, sag):
    """A line of prayer flags between two poles."""
    out = line(f'M{x1},{y1} Q{n((x1+x2)/2)},{n((y1+y2)/2+2*sag)} {x2},{y2}', '#7D8694', 3)
    count = round((x2 - x1) / 44)
    for i in range(count):
        t = (i + 0.5) / count
        x, y = x1 + (x2-x1)*t, y1 + (y2-y1)*t + sag*4*t*(1-t)
        slope = math.degrees(math.atan2(y2 - y1 + sag*4*(1-2*t), x2 - x1))
        fill, shade = [('#6F9BC4', '#5581AB'), ('#F4F1E8', '#D5D8DA'), ('#CF6F62', '#B0564F'), ('#7FAF8C', '#64967A'), ('#E3BE6A', '#C6A053')][i % 5]
        out += place(x, y, 1, path('M-17,0 L17,0 C20,12 15,22 18,36 C8,32 -4,40 -16,35 C-19,24 -14,12 -17,0 Z', fill) +
                              path('M4,0 L17,0 C20,12 15,22 18,36 C13,34 8,34 3,36 C7,24 2,12 4,0 Z', shade), turn=slope)
    return out

def pole(x, y, height):
    return (path(f'M{x-6},{y} L{x-4},{y-height} L{x+4},{y-height} L{x+6},{y} Z', '#84656A') + path(f'M{x+1},{y} L{x+1},{y-height} L{x+4},{y-height} L{x+6},{y} Z', '#694D57') +
            circle(x, y-height-5, 9, '#DDB662') + path(f'M{x-22},{y+4} C{x-14},{y-16} {x+14},{y-16} {x+24},{y+4} Z', '#F4F8FA'))

def cairn(x, y, s):
    """Flat stones that travellers have piled up."""
    out = ''
    for px, py, w, h in [(0, -8, 40, 18), (3, -25, 32, 16), (-2, -40, 25, 15), (2, -53, 17, 12), (0, -63, 10, 9)]:
        oval = lambda a, b: f'M{px-a},{py} C{px-a},{py-b} {px+a},{py-b} {px+a},{py} C{px+a},{py+b} {px-a},{py+b} {px-a},{py} Z'
        out += path(oval(w, h*0.72), '#A3AEBB') + path(f'M{px-w},{py} C{px-w*0.4},{py+h*0.3} {px+w*0.5},{py+h*0.3} {px+w},{py} C{px+w},{py+h*0.72} {px-w},{py+h*0.72} {px-w},{py} Z', '#7F8C9E')
        out += line(f'M{n(px-w*0.5)},{n(py-h*0.38)} C{n(px-w*0.2)},{n(py-h*0.5)} {n(px+w*0.2)},{n(py-h*0.5)} {n(px+w*0.45)},{n(py-h*0.4)}', '#F2F6F8', 4)
    return place(x, y, s, out)

def boulder(x, y, s, flip=False):
    """A rock under a cushion of snow."""
    return place(x, y, s,
        path('M-60,8 C-64,-20 -50,-50 -20,-58 C10,-66 48,-50 60,-18 L62,8 C30,16 -30,16 -60,8 Z', '#8B9AAE') +
        path('M8,-58 L24,-30 L14,12 C34,12 50,11 62,8 L60,-18 C52,-40 30,-56 8,-58 Z', '#6D7E95') +
        path('M-58,-22 C-56,-50 -30,-70 0,-68 C36,-68 58,-44 62,-18 C52,-26 46,-16 38,-22 C30,-34 20,-24 10,-28 C-4,-36 -14,-18 -26,-24 C-38,-32 -48,-16 -58,-22 Z', '#F1F5F8') +
        path('M14,-67 C40,-62 56,-42 62,-18 C52,-26 46,-16 38,-22 C44,-40 34,-56 14,-67 Z', '#D3DEE7'), flip)

def twigs(x, y, s):
    return place(x, y, s, line('M0,2 C-2,-18 -14,-30 -20,-46 M0,2 C2,-20 2,-36 8,-54 M0,2 C8,-14 18,-20 28,-34 M-9,-22 L-24,-28 M5,-34 L-4,-46', '#9C8C8C', 4))

def draw():
    r = random.Random(21)
    picture('maps/snowy_pass/sky', 1080, 960,
        [linear('sky', (0, '#9DB6D0'), (0.4, '#C3D5E2'), (0.72, '#EFEAE4'), (0.9, '#EDF1F2'), (1, '#EDF1F2')),
         radial('sun', (0, '#FFFFFF', 0.95), (0.3, '#FFFAE8', 0.9), (0.36, '#FCF0DA', 0.5), (1, '#FCF0DA', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + circle(290, 300, 230, 'url(#sun)') +
        cloud(760, 190, 1.7, '#DEE7ED', 0.7) + cloud(120, 140, 1.1, '#DEE7ED', 0.6) + cloud(560, 400, 1.3, '#EAF0F2', 0.7) + cloud(980, 430, 1.0, '#EAF0F2', 0.7))

    width = 1620
    peaks = ''
    for i, (x, w, h) in enumerate([(520,420,330), (1010,460,350), (1400,400,320), (250,440,420), (760,520,500), (1230,480,420), (1560,380,350)]):
        peaks += wrapped(width, x, w/2, lambda at: crag(at, w, h, 540, 'url(#rock)', 'url(#rock_shade)', '#FBF7F0', '#CBD9E6', 60+i))
    picture('maps/snowy_pass/peaks', width, 540,
        [linear('rock', (0, '#7F98B5'), (1, '#D5DFE7')), linear('rock_shade', (0, '#637C9B'), (1, '#C8D4DF')),
         linear('mist', (0, '#EDF1F2', 0), (0.8, '#EDF1F2', 0.95), (1, '#EDF1F2'))],
        peaks + rect(0, 310, width, 230, 'url(#mist)'))

    width = 2160
    cliffs = bridge(500, 920, 158, 46) + bridge(1560, 1890, 128, 40)
    for i, (x, top, w) in enumerate([(360, 150, 300), (1040, 150, 260), (1430, 120, 280), (2010, 120, 260)]):
        cliffs += wrapped(width, x, w*0.6, lambda at: cliff(at, top, w, 470, 70+i))
    for x, y, s, flip in [(300, 138, 0.46, 0), (400, 136, 0.36, 1), (1090, 136, 0.48, 1), (1390, 106, 0.5, 0), (1980, 106, 0.4, 1)]:
        cliffs += pine(x, y, s, '#7F9CA6', '#647F8F', '#F4F8FA', '#75707E', flip, snow='#F4F8FA')
    hut = (path('M-44,0 L-44,-40 L44,-40 L44,0 Z', '#8A6A6C') + path('M10,0 L10,-40 L44,-40 L44,0 Z', '#6E5460') + path('M-24,-2 L-24,-30 L-6,-30 L-6,-2 Z', '#F6CE86') +
           path('M-72,-36 C-48,-44 -34,-60 -24,-78 L24,-78 C34,-60 48,-44 72,-36 C50,-32 -50,-32 -72,-36 Z', '#6D7F96') +
           path('M-66,-40 C-46,-48 -34,-62 -26,-82 L26,-82 C34,-62 46,-48 66,-40 C52,-46 46,-36 34,-42 C22,-52 12,-42 0,-46 C-14,-52 -22,-38 -36,-44 C-46,-50 -56,-38 -66,-40 Z', '#F4F8FA'))
    cliffs += place(1480, 106, 0.9, hut)
    picture('maps/snowy_pass/cliffs', width, 470,
        [linear('cliff', (0, '#8193A9'), (1, '#C3CFDA')), linear('cliff_shade', (0, '#67798F'), (1, '#B7C5D2')),
         linear('mist', (0, '#E6ECEF', 0), (0.85, '#E6ECEF', 0.95), (1, '#E6ECEF'))],
        cliffs + rect(0, 250, width, 220, 'url(#mist)'))

    # The poles stand in the snow; the flags are a layer of their own, because the wind lifts them.
    poles = [(270, 190), (640, 220), (1010, 185), (1500, 210), (1850, 190)]
    banks = below(rolling(width, 336, (14, 3), (9, 7, 1)), 430, '#D3DEE7')
    banks += below(rolling(width, 352, (8, 5, 2), (6, 8)), 430, '#E4EBF0')
    for x, s, flip in [(110, 1.05, 0), (800, 0.8, 1), (1240, 1.15, 0), (1340, 0.7, 1), (2050, 0.9, 1)]:
        banks += wrapped(width, x, 120*s, lambda at: pine(at, 352, s, '#5F8288', '#46656F', '#F4F8FA', '#665A63', flip, snow='#F6FAFB'))
    banks += ''.join(pole(x, 360, height) for x, height in poles)
    banks += cairn(450, 366, 1.0) + cairn(1680, 366, 1.15) + boulder(920, 364, 0.8) + boulder(1150, 368, 0.6, True) + boulder(1950, 368, 0.75)
    banks += ''.join(twigs(x, 366, s) for x, s in [(360, 0.9), (560, 0.7), (1080, 0.8), (1420, 1.0), (1760, 0.8)])
    picture('maps/snowy_pass/banks', width, 430, [], banks)
    tops = [(x, 10 + 220 - height) for x, height in poles]
    picture('maps/snowy_pass/flags', width, 170, [], ''.join(flags(*tops[i], *tops[i+1], sag) for i, sag in [(0, 54), (1, 50), (3, 52)]))

    width = 1440
    ground = rect(0, 0, width, 1120, 'url(#field)')
    ground += path(f'{smooth(rolling(width, 44, (8, 4), (5, 9)))} L{width},0 L0,0 Z', '#E4EBF0')
    for i in range(34): ground += streak(r.uniform(200, width-200), r.uniform(90, 560), r.uniform(70, 170), r.choice(['#CCD7E1', '#E4EBF0']), 0.6, 0.045)
    ground += below(rolling(width, 636, (14, 3, 2), (8, 8)), 1120, '#F0F4F7') + below(rolling(width, 668, (14, 3, 2), (10, 7)), 1120, 'url(#slope)')
    for y, tone in [(790, '#A9BCCD'), (920, '#94A9BE'), (1030, '#8098B0')]:
        ground += below(rolling(width, y, (22, 2, y), (12, 5)), 1120, tone)
        for i in range(3):
            x = i*480 + r.uniform(120, 360); s = r.uniform(0.7, 1.1) * (0.5 + y/1500)
            ground += (boulder(x, y+26, s, r.random() < 0.5) if r.random() < 0.45 else pine(x, y+30, s*0.62, '#5F8090', '#476579', '#F4F8FA', '#5E5A6A', r.random() < 0.5, snow='#EAF1F5'))
    picture('maps/snowy_pass/ground', width, 1120,
        [linear('field', (0, '#D8E1E8'), (1, '#D8E1E8')), linear('slope', (0, '#C6D4E0'), (1, '#A3B7C9'))], ground)
    width = 2160

    ice = lambda w, h, seed: patch(w, h, seed, '#B4D0E2', '#CBE2EE', '#F4F8FA', -6) + line(f'M{n(-w*0.2)},{n(-h*0.1)} L{n(-w*0.06)},{n(h*0.06)} L{n(w*0.1)},{n(-h*0.02)} M{n(-w*0.06)},{n(h*0.06)} L{n(-w*0.02)},{n(h*0.2)}', '#E8F3F8', 3.5)
    steps = lambda: ''.join(path(f'M{x-10},{y} C{x-10},{y-7} {x+11},{y-7} {x+11},{y} C{x+11},{y+6} {x-10},{y+6} {x-10},{y} Z', '#B4C3D0', 0.8) for x, y in [(-250 + i*38, i % 2*18 - 10 + i*3) for i in range(14)])
    strip('maps/snowy_pass/patches', 700, 300, [patch(680, 250, 2, '#E9EFF3', '#F3F7F9', '#BCCBD8', 9), patch(560, 210, 5, '#E9EFF3', '#F3F7F9', '#BCCBD8', 9), ice(600, 190, 7), patch(640, 230, 9, '#C9D6E1'), steps()])
    rock, blade = ('#A9B6C4', '#8493A6', '#F4F8FA'), ('#A89E8C', '#CBC2AE')
    strip('maps/snowy_pass/props', 160, 120, [twigs(0, 34, 0.8), twigs(10, 30, 0.6) + tuft(-34, 34, 0.7, *blade), tuft(0, 26, 1.0, *blade), tuft(-18, 24, 0.8, *blade) + tuft(24, 30, 0.6, *blade), pebbles(1, *rock), pebbles(3, *rock),
        boulder(0, 24, 0.75), boulder(10, 26, 0.5, True) + stone(-46, 30, 0.6, *rock), stone(0, 16, 1.3, *rock), cairn(0, 40, 0.8), tuft(0, 24, 0.7, *blade), pebbles(7, *rock)])

    front = ''.join(boulder(x, 200, s, flip) for x, s, flip in [(330, 1.2, 0), (1060, 1.5, 1), (1800, 1.1, 0)])
    front += ''.join(twigs(x, 200, 2) for x in (480, 880, 1450, 2010))
    picture('maps/snowy_pass/front', width, 220, [], front )

    picture('maps/snowy_pass/flake', 16, 16, [radial('flake', (0, '#FFFFFF'), (0.55, '#FFFFFF', 0.95), (1, '#FFFFFF', 0))], circle(8, 8, 8, 'url(#flake)'))
    write_map('snowy_pass', '#F2F7FF', '#50627C', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='peaks', y=270, speed=0.08),
        dict(picture='cliffs', y=380, speed=0.2),
        dict(picture='flake', speed=0.2, count=60, band=[-20, 900], size=[0.3, 0.6], move=[-60, 130], waver=[40, 4]),
        dict(picture='banks', y=466, speed=0.55),
        dict(picture='flags', y=596, speed=0.55, sway=4),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=5, cell=[680, 360], share=0.85, size=[0.75, 1.2]),
        dict(picture='props', pieces=12, cell=[250, 200], share=0.5, size=[0.7, 1]),
        dict(picture='front', y=1400, speed=1.2, front=True),
        dict(picture='flake', speed=1.1, front=True, count=34, band=[-20, 1940], size=[0.9, 1.7], move=[-60, 120], waver=[30, 3], alpha=0.9)])
