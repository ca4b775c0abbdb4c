"""Tower hall: a wooden hall between stairs and galleries, where all who came this far have left their marks.

Each of the seven elements has a hall too: the same pictures under another light, with its own cloths, flames and flying things.
"""
import random
import banner
from shapes import *

WOOD, WOOD_SHADE, WOOD_LIGHT = '#6F6A72', '#4F4C58', '#A19A9C'
STONE, STONE_SHADE, STONE_LIGHT = '#9DA0A2', '#787C84', '#C9CBC8'

# Signs on the cloths, around (0, 0): the tower itself, then the elements in their order.
SIGNS = [
    'M-34,36 L-34,22 L34,22 L34,36 Z M-24,16 L-24,4 L24,4 L24,16 Z M-16,-4 L-16,-16 L16,-16 L16,-4 Z M-40,20 C-28,16 -24,10 -20,4 L20,4 C24,10 28,16 40,20 Z M-30,0 C-20,-4 -16,-10 -14,-16 L14,-16 C16,-10 20,-4 30,0 Z M-22,-20 C-10,-24 -4,-32 0,-44 C4,-32 10,-24 22,-20 Z',
    'M-6,-44 L6,-44 L9,12 L-9,12 Z M-24,12 L24,12 L24,22 L-24,22 Z M-5,22 L5,22 L5,42 L-5,42 Z',
    'M0,-42 C6,-12 12,-6 42,0 C12,6 6,12 0,42 C-6,12 -12,6 -42,0 C-12,-6 -6,-12 0,-42 Z M26,-34 L34,-26 L26,-18 L18,-26 Z M-26,18 L-18,26 L-26,34 L-34,26 Z',
    'M-6,42 C-40,36 -40,2 -20,-16 C-20,-4 -14,0 -8,-2 C-14,-20 -4,-36 10,-46 C8,-28 16,-20 24,-8 C36,14 28,38 4,42 C14,30 8,18 0,10 C0,20 -12,26 -6,42 Z',
    'M-44,14 C-40,-22 -2,-40 24,-22 C40,-10 34,12 16,12 C6,12 2,2 10,-4 C-4,-10 -18,2 -14,14 C2,26 28,24 44,12 C36,38 -32,44 -44,14 Z',
    'M-42,-14 L8,-14 C18,-14 18,-28 8,-28 L6,-38 C34,-38 34,-4 8,-4 L-42,-4 Z M-30,4 L22,4 C48,4 48,38 18,36 L18,27 C34,27 34,14 22,14 L-30,14 Z M-40,22 L-4,22 L-4,31 L-40,31 Z',
    'M8,-46 L-28,6 L-4,6 L-14,46 L30,-12 L6,-12 L22,-46 Z',
    'M-46,34 L-14,-30 L4,4 L14,-12 L46,34 Z M-14,-14 L-22,4 L-14,0 L-8,6 Z']

def cloth(x, y, fill, shade, light, sign):
    """Hangs from the gallery."""
    return place(x, y, 1,
        path('M-64,0 L64,0 C60,90 68,180 60,262 L0,306 L-60,262 C-68,180 -60,90 -64,0 Z', fill) + path('M20,0 L64,0 C60,90 68,180 60,262 L0,306 C24,210 10,90 20,0 Z', shade) +
        line('M-52,10 C-48,90 -56,180 -48,254 L0,290 L48,254', light, 5) + place(0, 130, 1.15, path(sign, light)) + path('M-74,-8 L74,-8 L74,8 L-74,8 Z', WOOD_SHADE) + line('M0,306 L0,340', light, 5) + circle(0, 306, 8, light))

def flame(x, y, s, deep, fill, bright):
    """The fire in a bowl."""
    return place(x, y, s, circle(0, -30, 110, 'url(#glow)') +
        path('M-34,0 C-48,-34 -20,-50 -16,-92 C2,-76 2,-60 8,-50 C14,-62 18,-70 16,-84 C42,-58 46,-24 32,0 Z', deep) + path('M-24,0 C-32,-26 -12,-36 -9,-64 C6,-50 6,-38 12,-30 C28,-24 28,-10 22,0 Z', fill) + path('M-13,0 C-17,-14 -6,-22 -3,-38 C8,-26 16,-14 11,0 Z', bright))

def bowl(x, y, s):
    return place(x, y, s, line('M-26,-66 L-40,0 M26,-66 L40,0 M0,-60 L0,-4', WOOD_SHADE, 8) + path('M-50,-92 L50,-92 C46,-62 26,-52 0,-52 C-26,-52 -46,-62 -50,-92 Z', '#565562') + path('M12,-92 L50,-92 C46,-62 26,-52 0,-52 C12,-62 14,-78 12,-92 Z', '#42424F') + path('M-56,-98 L56,-98 L56,-88 L-56,-88 Z', '#85838C'))

def pillar(x, foot, top, w, seed):
    """A trunk on a stone; the notches are days, floors, or names."""
    r = random.Random(seed); out = path(f'M{n(x-w/2)},{foot} L{n(x-w/2)},{top} L{n(x+w/2)},{top} L{n(x+w/2)},{foot} Z', WOOD) + path(f'M{n(x+w*0.12)},{foot} L{n(x+w*0.12)},{top} L{n(x+w/2)},{top} L{n(x+w/2)},{foot} Z', WOOD_SHADE)
    out += line(f'M{n(x-w*0.36)},{foot-50} L{n(x-w*0.36)},{top+60}', WOOD_LIGHT, 4, 0.7)
    for k in range(4): # fives, as one counts with a knife
        a, b = x - w*0.26 + r.uniform(0, 8), foot - 230 + k*42
        out += line(' '.join(f'M{n(a+i*7)},{n(b)} L{n(a+i*7+r.uniform(-2,2))},{n(b+22)}' for i in range(4)) + (f' M{n(a-4)},{n(b+18)} L{n(a+26)},{n(b+4)}' if r.random() < 0.8 else ''), '#C9BCA8', 3)
    out += path(f'M{n(x-w*0.55)},{top+74} L{n(x+w*0.55)},{top+74} L{n(x+w*0.55)},{top+90} L{n(x-w*0.55)},{top+90} Z', '#8B7F74')
    return out + path(f'M{n(x-w*0.8)},{foot+6} C{n(x-w*0.84)},{foot-30} {n(x-w*0.66)},{foot-44} {n(x-w*0.5)},{foot-46} L{n(x+w*0.5)},{foot-46} C{n(x+w*0.66)},{foot-44} {n(x+w*0.84)},{foot-30} {n(x+w*0.8)},{foot+6} Z', STONE) + path(f'M{n(x+w*0.1)},{foot+6} L{n(x+w*0.14)},{foot-46} L{n(x+w*0.5)},{foot-46} C{n(x+w*0.66)},{foot-44} {n(x+w*0.84)},{foot-30} {n(x+w*0.8)},{foot+6} Z', STONE_SHADE)

def dummy(x, y, s, flip=False):
    """A wooden man with three arms, struck smooth."""
    return place(x, y, s,
        path('M-54,0 L54,0 L44,-16 L-44,-16 Z', WOOD_SHADE) + line('M2,-190 L62,-212 M0,-150 L-58,-158 M4,-112 L58,-100', '#7F7268', 14) + line('M2,-193 L60,-214 M-2,-154 L-56,-161', '#B3A390', 4) +
        path('M-22,-14 L-24,-232 C-22,-250 22,-250 24,-232 L22,-14 Z', '#8F8175') + path('M6,-14 L6,-244 C16,-244 22,-240 24,-232 L22,-14 Z', '#6E645F') +
        path('M-25,-208 L25,-208 L25,-186 L-25,-186 Z M-24,-92 L24,-92 L23,-66 L-23,-66 Z', '#B9A68A') + line('M-24,-201 L24,-201 M-24,-194 L24,-194 M-23,-84 L23,-84 M-23,-75 L23,-75', '#8C7B68', 3), flip)

def gong(x, y, s):
    """Whoever comes strikes it once."""
    return place(x, y, s,
        path('M-120,0 L-108,-250 L-94,-250 L-100,0 Z M120,0 L108,-250 L94,-250 L100,0 Z', WOOD) + path('M-148,-262 C-90,-250 90,-250 148,-262 L140,-238 C90,-228 -90,-228 -140,-238 Z', WOOD) + path('M-136,0 L-84,0 L-92,-16 L-128,-16 Z M84,0 L136,0 L128,-16 L92,-16 Z', STONE_SHADE) +
        line('M-46,-234 L-40,-194 M46,-234 L40,-194', '#B9A68A', 5) + circle(4, -128, 82, '#5E5048') + circle(0, -130, 80, '#A98F62') + path('M20,-207 C60,-196 80,-166 80,-130 C80,-86 44,-50 0,-50 C34,-70 52,-98 50,-132 C48,-164 38,-188 20,-207 Z', '#836C4E') +
        f'<circle cx="0" cy="-130" r="62" fill="none" stroke="#7A6448" stroke-width="5"/>\n' + circle(0, -130, 24, '#C7AE7E') + line('M-62,-158 C-54,-178 -38,-192 -20,-198', '#E2CD9E', 6) + line('M150,0 L132,-118', '#8F8175', 7) + circle(131, -124, 17, '#B9A68A'))

def rack(x, y, s):
    """Weapons that were left here."""
    return place(x, y, s, line('M-92,-6 L-70,-250 M-46,-4 L-40,-232 M4,-4 L4,-262 M52,-4 L48,-226', '#8F8175', 8) + path('M-78,-246 L-64,-246 L-68,-300 Z M-4,-258 L12,-258 C26,-286 16,-306 4,-322 C-2,-300 -10,-284 -4,-258 Z', '#B9C0C4') +
        path('M-54,-228 L-26,-228 L-26,-256 C-38,-250 -46,-250 -54,-256 Z', '#9AA2A8') + circle(48, -236, 17, '#8F8175') + path('M-112,-60 L90,-60 L90,-46 L-112,-46 Z M-108,-170 L86,-170 L86,-156 L-108,-156 Z', WOOD) + path('M-112,0 L-112,-184 L-98,-184 L-98,0 Z M76,0 L76,-184 L90,-184 L90,0 Z', WOOD_SHADE))

def rail(left, right, y, step=54):
    """The railing of a gallery."""
    posts = ' '.join(f'M{x},{y} L{x},{y-58}' for x in range(left + step//2, right, step))
    return line(posts, WOOD_SHADE, 9) + path(f'M{left},{y-66} L{right},{y-66} L{right},{y-54} L{left},{y-54} Z', WOOD) + path(f'M{left},{y-30} L{right},{y-30} L{right},{y-23} L{left},{y-23} Z', WOOD_SHADE) + line(f'M{left},{y-65} L{right},{y-65}', WOOD_LIGHT, 3)

def fence(width):
    """At the edge, from where one looks down on the floors below."""
    posts = ''.join(path(f'M{x-20},240 L{x-20},96 L{x+20},96 L{x+20},240 Z', '#5F5C67') + path(f'M{x+4},240 L{x+4},96 L{x+20},96 L{x+20},240 Z', '#474652') + path(f'M{x-27},98 L{x+27},98 L{x+20},82 L{x-20},82 Z', WOOD_LIGHT) + path(f'M{x-15},84 C{x-24},64 {x-8},54 {x},38 C{x+8},54 {x+24},64 {x+15},84 Z', '#7C7882') for x in range(135, width, 270))
    bars = path(f'M0,122 L{width},122 L{width},140 L0,140 Z M0,188 L{width},188 L{width},200 L0,200 Z', '#5F5C67') + line(f'M0,124 L{width},124', WOOD_LIGHT, 4) + line(' '.join(f'M{x},142 L{x},240' for x in range(45, width, 45)), '#53505C', 8)
    return bars + posts

def hall(folder, light, shadow, colours, sign, veil, flying):
    """What a hall has for itself. `colours` are those of the cloth, then those of the fire."""
    fill, shade, bright, *fire = colours
    picture(f'maps/{folder}/cloths', 1080, 350, [], cloth(270, 8, fill, shade, bright, sign))
    picture(f'maps/{folder}/flames', 1080, 240, [radial('glow', (0, fire[1], 0.6), (1, fire[0], 0))], ''.join(flame(x, 130, 0.9, *fire) for x in (450, 630)))
    if veil: picture(f'maps/{folder}/veil', 27, 72, [linear('veil', *veil)], rect(0, 0, 27, 72, 'url(#veil)'))
    picture(f'maps/{folder}/front', 2160, 240, [], mixed(fence(2160), *veil[-1][1:]) if veil else fence(2160))
    common = '' if folder == 'tower_hall' else '../tower_hall/'
    write_map(folder, light, shadow, [
        dict(picture=common + 'sky', y=0, speed=0),
        dict(picture=common + 'stairs', y=250, speed=0.2),
        dict(picture=common + 'near', y=240, speed=0.55),
        dict(picture=common + 'ground', y=830, speed=1),
        dict(picture=common + 'patches', pieces=5, cell=[760, 420], share=0.75, size=[0.85, 1.1]),
        dict(picture=common + 'props', pieces=10, cell=[270, 220], share=0.5, size=[0.75, 1.05])] +
        ([dict(picture='veil', y=0, speed=0)] if veil else []) + [
        dict(picture='cloths', y=352, speed=0.55), # they shine through the veil
        dict(picture='flames', y=616, speed=0.55, pulse=[0.8, 0.7])] + flying + [dict(picture='front', y=1400, speed=1.2, front=True)])
    banner.draw(folder)

def draw():
    r = random.Random(71)
    lattice = ' '.join(f'M{540+k},{int(350-math.sqrt(184**2-k*k))} L{540+k},{int(350+math.sqrt(184**2-k*k))} M{int(540-math.sqrt(184**2-k*k))},{350+k} L{int(540+math.sqrt(184**2-k*k))},{350+k}' for k in (-130, -78, -26, 26, 78, 130))
    picture('maps/tower_hall/sky', 1080, 960,
        [linear('wall', (0, '#4A4E5C'), (0.5, '#747A84'), (0.85, '#A4A6A6'), (1, '#A4A6A6')), linear('out', (0, '#B5D3DF'), (1, '#F7EFDC')), radial('halo', (0, '#FFF9E6', 0.75), (0.5, '#F4EEDC', 0.4), (1, '#E4E2DC', 0))],
        rect(0, 0, 1080, 960, 'url(#wall)') + circle(540, 350, 400, 'url(#halo)') + circle(540, 350, 212, WOOD_SHADE) + circle(540, 350, 196, WOOD_LIGHT) + circle(540, 350, 184, 'url(#out)') + cloud(600, 400, 0.8, '#FFFFFF', 0.9) + cloud(450, 310, 0.5, '#FFFFFF', 0.8) +
        path('M362,400 C400,372 420,396 450,384 C480,352 500,398 540,402 C580,410 600,430 640,420 C670,414 690,424 712,418 C690,490 620,534 540,534 C450,534 380,480 362,400 Z', '#8FB0B4') + line(lattice, '#5C5862', 8) +
        rect(0, 60, 1080, 46, '#3C3C4A') + rect(0, 60, 1080, 7, '#6B6873') + ''.join(path(f'M{x},106 L{x+90},106 L{x+74},130 L{x+60},130 L{x+60},150 L{x+30},150 L{x+30},130 L{x+16},130 Z', '#3C3C4A') for x in range(45, 1080, 180)))

    width = 1620 # stairs that go up and down again between the floors
    stairs = ''
    for way in (0, 1):
        for i in range(18):
            x, y = (i*45 if way else 1575 - i*45), 500 - i*22
            stairs += path(f'M{x},{y} L{x},{y-24} L{x+46},{y-24} L{x+46},{y} L{x+46},{y+30} L{x},{y+30} Z', '#85848C') + path(f'M{x},{y-24} L{x+46},{y-24} L{x+46},{y-17} L{x},{y-17} Z', '#B5B1B0')
            stairs += line(f'M{x+22},{y-24} L{x+22},{y-84}', '#6C6974', 6)
    stairs += line('M0,420 L790,34 L830,34 L1620,420', '#6C6974', 10) + line('M0,416 L790,30 L830,30 L1620,416', '#A9A5A6', 3)
    for x, y, w in ((810, 500, 250), (0, 190, 210), (1620, 190, 210)): # doors to where the next floor begins
        stairs += path(f'M{x-w/2},{y} L{x-w/2},{y-120} C{x-w/2},{y-230} {x+w/2},{y-230} {x+w/2},{y-120} L{x+w/2},{y} Z', '#63626E') + path(f'M{x-w*0.4},{y} L{x-w*0.4},{y-118} C{x-w*0.4},{y-206} {x+w*0.4},{y-206} {x+w*0.4},{y-118} L{x+w*0.4},{y} Z', '#E9DDBE')
        stairs += line(f'M{x},{y} L{x},{y-182} M{x-w*0.4},{y-70} L{x+w*0.4},{y-70} M{x-w*0.2},{y} L{x-w*0.2},{y-172} M{x+w*0.2},{y} L{x+w*0.2},{y-172} M{x-w*0.4},{y-126} L{x+w*0.4},{y-126}', '#8B8580', 6)
    picture('maps/tower_hall/stairs', width, 620, [linear('mist', (0, '#A9A9A8', 0), (0.8, '#A9A9A8', 0.7), (1, '#A9A9A8'))], stairs + rect(0, 300, width, 320, 'url(#mist)'))

    width = 2160
    near = below([(x, 580) for x in range(0, width+1, 180)], 660, '#8E8B8C') + rect(0, 574, width, 10, '#6E6B72')
    near += rail(0, width, 70) + rect(0, 70, width, 40, WOOD) + rect(0, 98, width, 12, WOOD_SHADE) + rect(0, 70, width, 6, WOOD_LIGHT)
    for i in range(4):
        x = i*540
        near += wrapped(width, x, 100, lambda at: path(f'M{at-96},110 L{at+96},110 L{at+60},140 L{at+44},140 L{at+44},164 L{at-44},164 L{at-44},140 L{at-60},140 Z', WOOD_SHADE) + pillar(at, 586, 110, 62, 5+i))
    near += dummy(720, 592, 1.0) + dummy(906, 594, 0.92, True) + gong(1890, 592, 0.95) + rack(176, 590, 0.72) + rack(1500, 590, 0.66)
    for x in (450, 630, 1530, 1710): near += bowl(x, 596, 0.9)
    picture('maps/tower_hall/near', width, 660, [], near)

    width = 1440
    # Boards in rows of 50; the field is ten of them, so that it can go on above and below.
    ground = rect(0, 0, width, 660, '#ABA49E') + rect(0, 0, width, 56, '#908B8A') + rect(0, 50, width, 8, '#777379')
    joints = ''
    for row in range(10):
        x, y = r.uniform(0, 200), 70 + row*50
        while x < width - 120:
            long = min(r.uniform(260, 520), width - x)
            if r.random() < 0.34: ground += rect(x, y, long, 50, r.choice(['#B3ACA5', '#A49D98', '#AFA69C']))
            joints += f'M{n(x)},{y+2} L{n(x)},{y+48} '; x += long
        for k in range(2):
            a = r.uniform(60, width-240); joints += f'M{n(a)},{n(y+r.uniform(14, 36))} l{n(r.uniform(60, 150))},{n(r.uniform(-3, 3))} '
    ground += line(' '.join(f'M0,{y} L{width},{y}' for y in range(70, 571, 50)), '#98918E', 3) + line(joints, '#9B9490', 2.5)
    ground += rect(0, 640, width, 12, '#C9C3BC') + rect(0, 652, width, 56, 'url(#edge)') + rect(0, 708, width, 412, 'url(#deep)')
    ground += ''.join(path(f'M{x},708 L{x+100},708 L{x+78},734 L{x+64},734 L{x+64},760 L{x+36},760 L{x+36},734 L{x+22},734 Z', '#5A5762') for x in range(40, width, 180))
    for y, fill, edge, step in ((840, '#4D4C5A', '#6C6974', 60), (960, '#3F3F4E', '#595766', 48), (1060, '#343543', '#4A4A59', 40)): # the floors that lie behind
        ground += rect(0, y, width, 26, fill) + rect(0, y, width, 5, edge) + line(' '.join(f'M{x},{y} L{x},{y-44}' for x in range(step//2, width, step)) + f' M0,{y-46} L{width},{y-46}', fill, 7)
        if y < 1000: ground += ''.join(circle(x, y+52, 46, 'url(#lamp)') + circle(x, y+52, 7, '#FFE3A4') for x in range(90 + y % 7 * 30, width - 60, 360))
    picture('maps/tower_hall/ground', width, 1120, [linear('edge', (0, '#8F8A8C'), (1, '#6B6770')), linear('deep', (0, '#3A3A48'), (1, '#23242F')), radial('lamp', (0, '#FFD48A', 0.5), (1, '#FFB860', 0))], ground)

    # What lies on the field: the ring in which one fights, straw mats, a worn place.
    ring = '<g transform="scale(1 0.4)">' + ''.join(f'<circle cx="0" cy="0" r="{a}" fill="none" stroke="{c}" stroke-width="{w}"/>\n' for a, c, w in [(296, '#C9C1B6', 16), (262, '#958E8C', 5)]) + place(0, 0, 3.6, path(SIGNS[0], '#B9B1A8')) + '</g>\n'
    def mats(seed, count):
        q = random.Random(seed); out = ''
        for i in range(count):
            x, y = (i - (count-1)/2) * 210, q.uniform(-14, 14)
            out += place(x, y, 1, path('M-92,-44 L100,-44 L92,44 L-100,44 Z', '#A39C7E') + path('M-80,-44 L88,-44 L80,44 L-88,44 Z', '#B9B190') + line('M-70,-26 L76,-26 M-74,-8 L72,-8 M-76,10 L70,10 M-78,28 L68,28', '#A9A17F', 3))
        return out
    scars = line('M-150,20 L-60,-24 M-110,34 L-36,-10 M30,-30 L120,22 M60,-40 L150,6 M-10,30 L40,44', '#8F8884', 6) + line('M-150,24 L-60,-20 M30,-26 L120,26', '#C5BDB5', 2.5)
    strip('maps/tower_hall/patches', 660, 250, [ring, mats(1, 3), mats(2, 2), patch(600, 170, 4, '#B5AEA8') + scars, patch(480, 150, 6, '#9F9893')])
    chips = lambda seed: ''.join(f'<path transform="translate({n(q.uniform(-50, 50))} {n(q.uniform(-28, 28))}) rotate({n(q.uniform(-60, 60))})" d="M-14,-3 L10,-5 L16,1 L-8,5 Z" fill="{q.choice(["#C3B59E", "#8F8175", "#D6C9B2"])}"/>\n' for q in [random.Random(seed)] for i in range(6))
    arrow = line('M-52,16 L34,-12', '#8F8175', 5) + path('M30,-20 L56,-20 L38,-2 Z', '#C3CACD') + path('M-54,8 L-40,4 L-34,12 L-50,26 L-60,26 Z', '#C77C68')
    stick = line('M-58,10 L56,-14', '#A08F74', 11) + line('M-58,7 L54,-17', '#D0C19E', 3) + line('M-30,-2 L-27,10 M-14,-6 L-11,7', '#6E645F', 4)
    hat = path('M-46,16 C-30,-4 -10,-20 2,-26 C16,-16 34,0 50,14 C26,28 -26,28 -46,16 Z', '#BDAA84') + path('M2,-26 C16,-16 34,0 50,14 C36,22 20,25 6,25 C14,8 10,-10 2,-26 Z', '#968464') + line('M-28,10 C-16,-4 -8,-12 0,-18', '#E2D3AE', 4)
    candle = circle(0, -14, 46, 'url(#shine)') + path('M-24,24 C-20,14 20,14 24,24 C18,32 -18,32 -24,24 Z', '#857F82') + path('M-9,22 L-8,-2 L8,-4 L9,22 Z', '#E9DFCB') + path('M0,-4 C-9,-12 -3,-20 0,-30 C5,-20 9,-12 0,-4 Z', '#FFD98A')
    bandage = line('M-44,8 C-20,-14 -6,20 14,0 C26,-12 36,-8 48,-14', '#E2DBCD', 9) + line('M-40,12 C-20,-8 -6,24 14,5', '#BDB4AA', 3)
    sandal = path('M-34,10 C-30,-10 26,-22 38,-8 C42,6 -20,26 -34,10 Z', '#B9A47C') + line('M-6,10 C0,-6 12,-12 22,-10 M-2,-12 C6,-8 14,-4 22,4', '#8C5A50', 5)
    strip('maps/tower_hall/props', 150, 110, [chips(1), chips(2), chips(5), arrow, stick, hat, candle, bandage, sandal, chips(8)], radial('shine', (0, '#FFE0A0', 0.6), (1, '#FFC46A', 0)))

    mote = dict(speed=0.8, move=[8, -9], waver=[30, 6])
    picture('maps/tower_hall/mote', 16, 16, [radial('mote', (0, '#FFFFFF', 0.9), (1, '#FFFFFF', 0))], circle(8, 8, 8, 'url(#mote)'))
    hall('tower_hall', '#FFFBF2', '#33303C', ['#6F8A8C', '#54706F', '#DCD8C4', '#D98A4E', '#F3B567', '#FFE9B0'], SIGNS[0], None,
        [dict(picture='mote', count=26, band=[200, 1380], size=[0.3, 0.8], blink=4.3, **mote)])

    # The elements: physical, magical, fire, water, wind, thunder, earth.
    picture('maps/tower_hall_1/spark', 40, 12, [], path('M0,6 L26,3 L40,6 L26,9 Z', '#FFF6DC'))
    hall('tower_hall_1', '#FFF8EC', '#3A3230', ['#A4624E', '#7E483E', '#EADBC0', '#D98A4E', '#F3B567', '#FFE9B0'], SIGNS[1], [(0, '#C9A27C', 0.16), (1, '#C9A27C', 0.22)],
        [dict(picture='spark', speed=0.8, count=12, band=[620, 1380], size=[0.4, 0.8], move=[150, 40], blink=0.9)])
    picture('maps/tower_hall_2/leaf', 30, 50, [], path('M3,2 L27,2 L27,48 L3,48 Z', '#E3CBF2') + path('M17,2 L27,2 L27,48 L17,48 Z', '#B596D4') + line('M15,10 L15,40 M9,17 L21,17 M9,27 L21,27', '#7A4FA4', 3))
    hall('tower_hall_2', '#F3E8FF', '#2A1C48', ['#7C5BA6', '#5A3F84', '#E6D2FA', '#8A4FC0', '#BE86EA', '#F3E0FF'], SIGNS[2], [(0, '#4A2F86', 0.42), (0.5, '#7A58B4', 0.3), (1, '#6A48A8', 0.34)],
        [dict(picture='leaf', speed=0.9, count=12, band=[260, 1380], size=[0.5, 0.9], move=[-14, -26], waver=[34, 5], spin=11, flutter=4.1)])
    hall('tower_hall_3', '#FFE8D8', '#3E1B14', ['#B0503A', '#83352C', '#FFCF94', '#D9472A', '#F78F36', '#FFE08A'], SIGNS[3], [(0, '#6A2018', 0.46), (0.5, '#C85A30', 0.28), (1, '#B4502E', 0.32)],
        [dict(picture='../burning_village/ember', speed=0.8, count=34, band=[200, 1380], size=[0.3, 0.8], move=[26, -100], waver=[36, 2.7], blink=1.9)])
    picture('maps/tower_hall_4/bubble', 40, 40, [], circle(20, 20, 17, '#CDEBFA', 0.35) + line('M5,20 C5,11 12,4 20,4', '#FFFFFF', 3) + '<circle cx="20" cy="20" r="17" fill="none" stroke="#D9F2FF" stroke-width="2"/>\n')
    hall('tower_hall_4', '#E2F1FF', '#14304A', ['#46799E', '#325A7C', '#C4E6F8', '#2F78B8', '#6FBCE8', '#E4F8FF'], SIGNS[4], [(0, '#123E6E', 0.46), (0.5, '#3E88B8', 0.3), (1, '#2F74A6', 0.36)],
        [dict(picture='bubble', speed=0.8, count=20, band=[240, 1380], size=[0.3, 1.0], move=[0, -60], waver=[18, 3])])
    hall('tower_hall_5', '#EDFFF2', '#1E3A2E', ['#5A9478', '#40705C', '#DDF6DC', '#4FA880', '#92DDB4', '#F0FFF0'], SIGNS[5], [(0, '#2E6E58', 0.36), (0.5, '#86C09A', 0.28), (1, '#74AE8A', 0.32)],
        [dict(picture='../bamboo_grove/leaf', speed=1, count=20, band=[300, 1380], size=[0.5, 1.0], move=[-210, 34], waver=[40, 2.1], spin=3, flutter=1.3)])
    picture('maps/tower_hall_6/spark', 60, 60, [radial('light', (0, '#FFFFF0', 0.8), (1, '#B7A4FF', 0))], circle(30, 30, 28, 'url(#light)') + path('M34,4 L18,30 L30,30 L22,56 L44,24 L32,24 Z', '#FFF3A4'))
    hall('tower_hall_6', '#F1ECFF', '#221C44', ['#C09A3A', '#93722C', '#FFF3B4', '#5A4CB0', '#9C8CEE', '#FFFBD0'], SIGNS[6], [(0, '#1E1A4E', 0.56), (0.5, '#4E4A92', 0.36), (1, '#4A4488', 0.38)],
        [dict(picture='spark', speed=0.8, count=9, band=[420, 1380], size=[0.4, 0.9], move=[0, 4], waver=[60, 1.7], blink=1.1, blend='add')])
    picture('maps/tower_hall_7/crumb', 30, 26, [], path('M3,16 L9,4 L22,3 L28,14 L20,23 L8,23 Z', '#B08E62') + path('M16,12 L28,14 L20,23 L8,23 Z', '#86683F'))
    hall('tower_hall_7', '#FFF3E0', '#38281A', ['#98724A', '#735436', '#EBD3A8', '#C07A3A', '#E8AE62', '#FFE6B0'], SIGNS[7], [(0, '#5A3C1E', 0.44), (0.5, '#A87E4A', 0.3), (1, '#9A7040', 0.34)],
        [dict(picture='crumb', speed=0.9, count=16, band=[360, 1380], size=[0.4, 1.0], move=[0, -18], waver=[10, 5], spin=9)])
