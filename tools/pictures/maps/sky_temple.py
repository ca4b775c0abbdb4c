"""Sky temple: white stairs and gold roofs on a terrace over the clouds; cranes."""
import random
from shapes import *

GOLD, GOLD_SHADE, GOLD_LIGHT = '#DDB057', '#B98A3E', '#F6DA92'
MARBLE, MARBLE_SHADE, MARBLE_LIGHT = '#EFEAE0', '#C9C3CB', '#FFFFFF'

def billow(x, y, s, fill, shade, opacity=1):
    """A heap of cloud with a shaded foot."""
    return place(x, y, s,
        path('M-230,30 C-250,0 -222,-34 -186,-30 C-190,-74 -128,-98 -96,-70 C-86,-124 -6,-136 22,-88 C50,-118 112,-104 118,-62 C158,-82 206,-54 196,-18 C232,-20 248,8 230,30 Z', fill, opacity) +
        path('M-230,30 C-240,16 -236,2 -226,-8 C-196,16 -160,2 -138,8 C-104,24 -60,-2 -24,8 C16,24 50,0 90,10 C130,20 190,-4 236,8 C240,16 238,24 230,30 Z', shade, opacity))

def pagoda(x, y, s, tiers, width=240):
    """White walls, red pillars, and a gold roof on each floor."""
    out, foot = path(f'M{-width*0.5-8},0 L{width*0.5+8},0 L{width*0.5-4},-18 L{-width*0.5+4},-18 Z', MARBLE) + path(f'M{width*0.1},0 L{width*0.5+8},0 L{width*0.5-4},-18 L{width*0.1},-18 Z', MARBLE_SHADE), -18
    for i in range(tiers):
        w, high = width * (0.68 - 0.13*i), 58 - 7*i
        out += path(f'M{n(-w/2)},{foot} L{n(-w/2)},{foot-high} L{n(w/2)},{foot-high} L{n(w/2)},{foot} Z', '#F5EFE2') + path(f'M{n(w*0.12)},{foot} L{n(w*0.12)},{foot-high} L{n(w/2)},{foot-high} L{n(w/2)},{foot} Z', '#D9D0D0')
        out += line(' '.join(f'M{n(k*w)},{foot-3} L{n(k*w)},{foot-high}' for k in (-0.46, -0.18, 0.18, 0.46)), '#BF5F4E', 8 - i)
        if i == 0: out += path(f'M{n(-w*0.12)},{foot} L{n(-w*0.12)},{foot-38} L{n(w*0.12)},{foot-38} L{n(w*0.12)},{foot} Z', '#8A4A48')
        foot -= high
        out += roof(width * (1.12 - 0.19*i), foot + 4, 36 - 4*i, GOLD, GOLD_SHADE, GOLD_LIGHT)
        foot -= 32 - 4*i
    return place(x, y, s, out + path(f'M-9,{foot+4} C-7,{foot-14} -3,{foot-20} 0,{foot-44} C3,{foot-20} 7,{foot-14} 9,{foot+4} Z', GOLD) + circle(0, foot-16, 7, GOLD_LIGHT))

def sky_rock(x, y, s, seed):
    """A rock that floats, its top green, its foot lost in cloud."""
    r = random.Random(seed); k = lambda v: v * r.uniform(0.88, 1.12)
    left = [(-150, 0), (-k(118), k(46)), (-k(92), k(78)), (-k(70), k(140)), (-k(40), k(176)), (-k(12), 236)]
    right = [(k(30), k(190)), (k(58), k(132)), (k(88), k(92)), (k(124), k(40)), (152, 0)]
    return place(x, y, s, path(polygon(left + right), 'url(#rock)') + path(polygon([(30, 0), (12, 60), (34, 110), (4, 170), left[-1]] + right), 'url(#rock_shade)') +
        path('M-156,2 C-150,-18 -90,-24 -30,-22 C40,-28 140,-20 158,2 C126,18 84,8 46,18 C14,8 -20,20 -54,12 C-86,20 -134,16 -156,2 Z', '#A5C39A') +
        path('M-156,2 C-100,8 -40,2 10,6 C60,0 120,6 158,2 C126,18 84,8 46,18 C14,8 -20,20 -54,12 C-86,20 -134,16 -156,2 Z', '#7FA58C') + line('M-112,-14 C-80,-19 -40,-19 -14,-18', '#D5E5C0', 4))

def balustrade(left, right, y):
    """A low wall of white posts."""
    posts = [left + i*(right-left)/round((right-left)/64) for i in range(round((right-left)/64) + 1)]
    out = path(f'M{left},{y-48} L{right},{y-48} L{right},{y-36} L{left},{y-36} Z M{left},{y-12} L{right},{y-12} L{right},{y} L{left},{y} Z', MARBLE)
    out += line(' '.join(f'M{n((a+b)/2-12)},{y-14} C{n((a+b)/2-20)},{y-26} {n((a+b)/2-6)},{y-34} {n((a+b)/2)},{y-24} C{n((a+b)/2+6)},{y-34} {n((a+b)/2+20)},{y-26} {n((a+b)/2+12)},{y-14}' for a, b in zip(posts, posts[1:])), '#DBD5D4', 5)
    out += line(f'M{left},{y-37} L{right},{y-37} M{left},{y-2} L{right},{y-2}', MARBLE_SHADE, 4)
    for x in posts:
        out += path(f'M{n(x-9)},{y} L{n(x-9)},{y-62} L{n(x+9)},{y-62} L{n(x+9)},{y} Z', MARBLE) + path(f'M{n(x+2)},{y} L{n(x+2)},{y-62} L{n(x+9)},{y-62} L{n(x+9)},{y} Z', MARBLE_SHADE) + circle(x, y-68, 9, MARBLE) + path(f'M{n(x+2)},{y-77} C{n(x+12)},{y-74} {n(x+12)},{y-62} {n(x+2)},{y-59} Z', MARBLE_SHADE)
    return out

def stairs(x, y, s, steps=9):
    """White stairs with a carved band in the middle, up to a gate with a gold roof."""
    out, w, foot = '', 190, 0
    for i in range(steps):
        k, high = 1 - 0.045*i, 15 - 0.6*i
        out += path(f'M{n(-w*k)},{n(foot)} L{n(w*k)},{n(foot)} L{n(w*k)},{n(foot-high)} L{n(-w*k)},{n(foot-high)} Z', '#D8D2D4') + path(f'M{n(-w*k)},{n(foot-high)} L{n(w*k)},{n(foot-high)} L{n(w*k-4)},{n(foot-high-4)} L{n(-w*k+4)},{n(foot-high-4)} Z', MARBLE_LIGHT)
        foot -= high
    k = 1 - 0.045*steps
    out += path(f'M-46,0 L46,0 L{n(46*k)},{n(foot)} L{n(-46*k)},{n(foot)} Z', MARBLE) + line(f'M-26,-10 C10,-24 -24,-40 4,-54 C24,-66 -10,-80 6,-{n(-foot-8)}', '#D3C3A0', 5)
    for way in (-1, 1): out += path(f'M{way*w},0 L{way*(w+24)},0 L{n(way*(w*k+18))},{n(foot-14)} L{n(way*w*k)},{n(foot-14)} Z', MARBLE if way < 0 else MARBLE_SHADE)
    return place(x, y, s, place(0, foot, 1, pagoda(0, 0, 1.15, 2)) + out)

def burner(x, y, s):
    """A bronze incense burner on three legs."""
    return place(x, y, s,
        path('M-30,-22 L-38,2 L-26,2 L-16,-22 Z M30,-22 L38,2 L26,2 L16,-22 Z M-6,-20 L-6,2 L6,2 L6,-20 Z', '#7F6A4A') +
        path('M-44,-58 C-46,-24 -24,-16 0,-16 C24,-16 46,-24 44,-58 Z', '#A98A55') + path('M10,-58 C14,-36 8,-22 0,-16 C24,-16 46,-24 44,-58 Z', '#80683F') +
        path('M-52,-66 L52,-66 L50,-54 L-50,-54 Z', '#C6A567') + line('M-46,-62 C-64,-70 -62,-86 -50,-86 M46,-62 C64,-70 62,-86 50,-86', '#A98A55', 7) +
        path('M-34,-66 C-28,-90 28,-90 34,-66 Z', '#A98A55') + circle(0, -90, 8, '#C6A567') + line('M-30,-46 C-26,-34 -16,-28 -6,-26', '#E7CE95', 4))

def crane(x, wing):
    """Flies to the left; the wing is up (1) or down (-1)."""
    tip = -46 * wing
    far = path(f'M4,-4 C16,{n(tip*0.5)} 26,{n(tip*0.9)} 44,{n(tip-4)} C40,{n(tip*0.5)} 34,{n(tip*0.1)} 22,2 Z', '#C9CFD9')
    near = path(f'M-8,-2 C-4,{n(tip*0.6)} 6,{n(tip)} 20,{n(tip*1.2-4)} C26,{n(tip*0.7)} 26,{n(tip*0.2)} 18,4 Z', '#FFFFFF')
    ends = path(f'M8,{n(tip*0.98)} C12,{n(tip*1.08)} 16,{n(tip*1.15)} 20,{n(tip*1.2-4)} C25,{n(tip*0.8)} 26,{n(tip*0.45)} 24,{n(tip*0.2)} C20,{n(tip*0.5)} 16,{n(tip*0.8)} 8,{n(tip*0.98)} Z', '#3D4658')
    return place(x, 60, 1, far + line('M24,4 L52,10 M24,6 L50,14', '#4A4E5C', 2.5) +
        path('M-22,-2 C-10,-10 14,-8 30,4 C16,12 -10,10 -22,4 Z', '#FFFFFF') + path('M-18,5 C-6,8 14,8 30,4 C16,12 -10,10 -18,5 Z', '#D3D9E2') +
        line('M-18,0 C-28,2 -34,-4 -44,-6', '#FFFFFF', 6) + line('M-20,2 C-27,4 -32,0 -38,-2', '#3D4658', 3) + circle(-46, -7, 4.5, '#FFFFFF') +
        path('M-50,-8 L-62,-6 L-50,-4 Z', '#7A7568') + circle(-46, -11, 2.6, '#D2503F') + near + ends)

def draw():
    r = random.Random(51)
    rays = ''.join(path(f'M540,470 L{n(540+1100*math.cos(a-0.045))},{n(470+1100*math.sin(a-0.045))} L{n(540+1100*math.cos(a+0.045))},{n(470+1100*math.sin(a+0.045))} Z', '#FFFBEA', 0.14)
                   for a in (math.radians(192 + i*19.5) for i in range(9)))
    picture('maps/sky_temple/sky', 1080, 960,
        [linear('sky', (0, '#6FA9D8'), (0.4, '#A9CFE4'), (0.75, '#FBEFD8'), (1, '#FBEFD8')), radial('sun', (0, '#FFFFF6'), (0.26, '#FFFAE4', 0.95), (0.31, '#FFF3CC', 0.5), (1, '#FFF3CC', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + rays + circle(540, 470, 330, 'url(#sun)') + cloud(200, 170, 1.3, '#F2F8F8', 0.7) + cloud(880, 110, 1.0, '#F2F8F8', 0.65) + cloud(900, 330, 1.3, '#FBF6EA', 0.7) + cloud(60, 380, 0.9, '#FBF6EA', 0.7))

    width = 1620
    rocks = ''.join(wrapped(width, x, 160*s, lambda at: sky_rock(at, y, s, 130+i)) for i, (x, y, s) in enumerate([(190, 200, 0.9), (620, 120, 0.55), (1010, 230, 1.0), (1390, 130, 0.7)]))
    rocks += pagoda(170, 188, 0.5, 3) + pagoda(1030, 212, 0.62, 3) + pagoda(1390, 118, 0.34, 2)
    for x, y, s, flip in [(262, 194, 0.34, 0), (90, 192, 0.3, 1), (620, 110, 0.34, 0), (920, 218, 0.36, 1), (1110, 218, 0.32, 0), (1450, 122, 0.28, 0)]: rocks += pine(x, y, s, '#7FA88C', '#62897A', '#C0DBB4', '#8D7A70', flip)
    picture('maps/sky_temple/rocks', width, 470, [linear('rock', (0, '#A8B6CC'), (1, '#E2E6E6')), linear('rock_shade', (0, '#8B9BB8'), (1, '#D3DAE0'))], rocks)

    sea = ''
    for y, fill, shade, count, s in [(110, '#F7F6F0', '#E0E6EC', 5, 1.05), (170, '#FFFDF7', '#E9EAEA', 5, 1.25)]:
        for i in range(count):
            x = (i + r.uniform(0.1, 0.7)) * width/count; size = s * r.uniform(0.75, 1.1); sea += wrapped(width, x, 250*size, lambda at: billow(at, y, size, fill, shade))
    picture('maps/sky_temple/sea', width, 360, [linear('mist', (0, '#F6F1E6', 0), (0.25, '#F6F1E6', 0.9), (1, '#F6F1E6'))], sea + rect(0, 170, width, 190, 'url(#mist)'))

    width = 2160
    near = stairs(560, 420, 1.0) + stairs(1640, 420, 0.86, 8)
    near += below([(x, 420) for x in range(0, width+1, 180)], 500, '#D8D2C8')
    for left, right in [(0, 340), (780, 1440), (1850, 2160)]: near += balustrade(left, right, 422)
    for x, s, flip in [(170, 0.95, 0), (1010, 0.8, 1), (1300, 0.95, 0), (2010, 0.8, 1)]:
        near += pine(x, 398, s, '#6E9C80', '#527E6C', '#B4D6AE', '#7B6458', flip) + path(f'M{x-44},376 L{x+44},376 L{x+34},424 L{x-34},424 Z', '#6F93AE') + path(f'M{x+8},376 L{x+44},376 L{x+34},424 L{x+4},424 Z', '#54758F') + line(f'M{x-42},382 L{x+42},382', '#E9F0F0', 6)
    near += burner(860, 426, 1.05) + burner(1180, 426, 1.05)
    for x in (330, 790, 1455, 1830): near += stone_lamp(x, 430, 1.05, MARBLE, MARBLE_SHADE, GOLD, GOLD_SHADE, '#FFE9A8')
    picture('maps/sky_temple/near', width, 500, [], near)

    width = 1440
    # Slabs in rows of 100; the field is five of them, so that it can go on above and below.
    ground = rect(0, 46, width, 620, '#DCD6C4')
    for row in range(6):
        for i in range(8):
            if r.random() < 0.3: ground += rect((i + row%2*0.5)*180, 70 + row*100, min(180, width - (i + row%2*0.5)*180), 100, r.choice(['#E2DCCC', '#D5CFBE']))
    joints = ''.join(f'M0,{70+row*100} L{width},{70+row*100} ' + ''.join(f'M{n((i + row%2*0.5)*180)},{70+row*100} L{n((i + row%2*0.5)*180)},{min(640, 170+row*100)} ' for i in range(9)) for row in range(6))
    ground += line(joints, '#C8C1B2', 3)
    ground += rect(0, 640, width, 16, MARBLE_LIGHT) + rect(0, 656, width, 70, 'url(#edge)') + rect(0, 726, width, 12, '#A9A3B4')
    ground += line(' '.join(f'M{n(x)},708 C{n(x)},676 {n(x+30)},672 {n(x+36)},690 C{n(x+40)},702 {n(x+26)},706 {n(x+24)},696 M{n(x+90)},708 C{n(x+90)},676 {n(x+60)},672 {n(x+54)},690 C{n(x+50)},702 {n(x+64)},706 {n(x+66)},696' for x in range(15, width, 120)), '#BFB4A4', 5)
    ground += path(f'M0,738 L{width},738 L{width},1120 L0,1120 Z', 'url(#deep)')
    for i in range(6): # rock under the terrace
        x = i*240 + 120; ground += path(f'M{x-122},738 L{x-70},{n(800+r.uniform(0,60))} L{x-20},{n(850+r.uniform(0,80))} L{x+40},{n(790+r.uniform(0,50))} L{x+122},738 Z', '#9AA6BE') + path(f'M{x+10},738 L{x-20},{n(840)} L{x+40},{n(790)} L{x+122},738 Z', '#8492AE')
    picture('maps/sky_temple/ground', width, 1120,
        [linear('edge', (0, '#DCD5D2'), (1, '#BDB6C2')), linear('deep', (0, '#B9CBDD'), (0.5, '#D5E1E8'), (1, '#EDF1EE'))], ground)
    width = 2160

    ring = '<g transform="scale(1 0.4)">' + ''.join(f'<circle cx="0" cy="0" r="{a}" fill="none" stroke="{c}" stroke-width="{w}"/>\n' for a, c, w in [(236, '#CDB98A', 10), (208, '#C4BDB0', 5), (92, '#CDB98A', 8)]) + \
        ''.join(f'<path transform="rotate({i*45})" d="M0,-104 C36,-130 36,-172 0,-200 C-36,-172 -36,-130 0,-104 Z" fill="#D6C9A6"/>\n' for i in range(8)) + '</g>\n'
    wisp = lambda w, h, seed: patch(w, h, seed, '#F4F3EE', '#FBFAF6', '#C9C6CC', 6)
    rug = path('M-230,-62 L230,-62 L250,62 L-250,62 Z', '#C98478') + path('M-214,-50 L214,-50 L232,50 L-232,50 Z', '#B96A62') + path('M-196,-40 L196,-40 L212,40 L-212,40 Z', '#CB877A') + line(' '.join(f'M{x},0 L{x+26},-14 L{x+52},0 L{x+26},14 Z' for x in range(-156, 150, 66)), '#E8CF9A', 5)
    strip('maps/sky_temple/patches', 620, 220, [ring, wisp(560, 170, 2), wisp(440, 140, 5), rug])
    petals = lambda seed: ''.join(f'<path transform="translate({n(q.uniform(-50, 50))} {n(q.uniform(-30, 30))}) rotate({n(q.uniform(-40, 40))})" d="M-9,0 C-5,-6 5,-6 10,0 C5,4 -5,4 -9,0 Z" fill="{q.choice(["#E9A9B4", "#F2C4C8", "#D98E9E"])}"/>\n' for q in [random.Random(seed)] for i in range(7))
    split = line('M-56,8 L-22,-10 L-2,4 L26,-8 L54,6 M-2,4 L6,26', '#BDB5A6', 4)
    feather = path('M-40,14 C-20,-14 14,-22 44,-16 C28,4 -4,18 -40,14 Z', '#FFFFFF') + path('M-40,14 C-10,4 20,-6 44,-16 C28,4 -4,18 -40,14 Z', '#D5DAE4') + line('M-52,20 L30,-10', '#B9BFCC', 3)
    bowl = path('M-34,-8 C-30,18 30,18 34,-8 Z', '#A98A55') + path('M8,10 C22,8 32,2 34,-8 L16,-8 Z', '#80683F') + '<ellipse cx="0" cy="-8" rx="34" ry="9" fill="#7A5F3A"/>\n' + line('M-12,-10 L-14,-34 M0,-10 L0,-38 M12,-10 L13,-32', '#C8604E', 4) + path('M-22,22 L22,22 L16,10 L-16,10 Z', '#8F7348')
    strip('maps/sky_temple/props', 140, 100, [petals(1), petals(2), petals(3), petals(4), split, split, feather, bowl])

    width = 1620
    low = ''
    for y, fill, shade in [(200, '#EDF2F4', '#CBD8E4'), (310, '#F8F8F4', '#DAE2E8'), (430, '#FFFDF8', '#E6E9EA')]:
        for i in range(4):
            x = (i + r.uniform(0.1, 0.8)) * width/4; s = r.uniform(1.1, 1.5); low += wrapped(width, x, 250*s, lambda at: billow(at, y, s, fill, shade))
        low += rect(0, y+30, width, 100, shade)
    picture('maps/sky_temple/low', width, 500, [], low)

    picture('maps/sky_temple/crane', 4*130, 120, [], crane(65, 1) + crane(195, 0.25) + crane(325, -0.75) + crane(455, 0.1))
    write_map('sky_temple', '#FFFDF4', '#5A5470', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='rocks', y=270, speed=0.06, sway=7),
        dict(picture='crane', speed=0.1, count=4, band=[330, 620], size=[0.45, 0.7], move=[-70, 0], waver=[10, 5], frames=[4, 0.9]),
        dict(picture='sea', y=560, speed=0.18, drift=6),
        dict(picture='near', y=400, speed=0.55),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=4, cell=[860, 460], share=0.7, size=[0.85, 1.05]),
        dict(picture='props', pieces=8, cell=[290, 240], share=0.5, size=[0.75, 1.05]),
        dict(picture='low', y=1480, speed=1.1, drift=10, front=True),
        dict(picture='crane', speed=1.2, front=True, count=1, band=[1610, 1640], size=[1.3, 1.3], move=[-90, 0], frames=[4, 1.1])])
