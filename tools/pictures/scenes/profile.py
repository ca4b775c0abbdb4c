"""What players put on: frames around their face, titles, and the guilds' emblems."""
from ink import *
import signs

# ---------- frames: 160 x 160, the face is seen through a hole with a radius of 57

def ring(outer, inner, fill, low=None):
    """A ring between two radii, with ink on both sides."""
    r, w = (outer + inner) / 2, outer - inner
    out = f'<circle cx="80" cy="80" r="{r:g}" fill="none" stroke="{INK}" stroke-width="{w+6:g}"/>\n<circle cx="80" cy="80" r="{r:g}" fill="none" stroke="{fill}" stroke-width="{w:g}"/>\n'
    return out + (f'<path d="M{80+r:g},80 A{r:g},{r:g} 0 0 1 {80-r*.8:.3g},{80+r*.6:.3g}" fill="none" stroke="{low}" stroke-width="{w:g}"/>\n' if low else '')
def around(count, body, start=0, skip=()):
    return ''.join(place(80, 80, 1, body, turn=start + 360*i/count) for i in range(count) if i not in skip)
def gem(colour, y=-70, s=1): return place(0, y, s, solid('M0,-11 L9,0 L0,11 L-9,0 Z', tone(colour), 3.5))

def frames():
    wrap = line('M0,-63 L0,-76', '#5E3A1E', 5)
    yield 0, ring(75, 65, '#C98A4E', '#8A5A30') + around(18, wrap, 10) + place(80, 150, 1, solid('M-18,-8 C-8,-12 8,-12 18,-8 L10,0 L20,10 L4,6 L0,2 L-4,6 L-20,10 L-10,0 Z', '#D8442F', 3.5))
    blade = place(0, -70, 1, solid('M-7,6 L-7,-4 L0,-10 L7,-4 L7,6 Z', tone('steel'), 3))
    yield 3, ring(73, 64, '#C3D0DC', '#8497AA') + around(8, blade, 22.5) + around(4, gem('red', -69, .9))
    yield 6, ring(74, 64, '#2FBF93', '#1F8A6A') + f'<circle cx="80" cy="80" r="66" fill="none" stroke="#D6FFEC" stroke-width="2.5"/>\n' + around(4, gem('gold'))
    yield 9, around(12, place(0, -72, 1, solid('M-11,4 L0,-9 L11,4 Z', '#E2572F', 3)), 15) + ring(72, 63, '#F2C04E', '#C08428') + place(80, 80, 1, gem('red', -70, 1.15))
    petal = place(0, -70, 1, solid('M0,8 C-14,6 -16,-4 -8,-9 L0,-10 L8,-9 C16,-4 14,6 0,8 Z', tone('pink', 'flat'), 3))
    yield 12, around(14, petal) + ring(70, 63, '#FFF0F6', '#F0A8C8') + place(80, 148, .62, solid('M0,20 C-14,18 -20,8 -19,-4 C-13,-3 -9,0 -7,4 C-9,-6 -6,-15 0,-20 C6,-15 9,-6 7,4 C9,0 13,-3 19,-4 C20,8 14,18 0,20 Z', tone('gold'), 5))
    cloud = lambda x, y, s, flip=False: signs.puff(x, y, s, 'cloud', flip)
    yield 15, ring(74, 63, '#7CB4F0', '#4A7CC8') + f'<circle cx="80" cy="80" r="65" fill="none" stroke="#FFF0B4" stroke-width="3"/>\n' + cloud(28, 128, .52) + cloud(132, 128, .52, True) + cloud(80, 146, .56) + around(3, gem('gold', -69, .9), 0, (1, 2)) + spark(24, 30, 10, '#FFF6C8') + spark(138, 34, 8, '#FFF6C8')
    horn = 'M0,0 C-4,-12 -16,-14 -22,-10 C-18,-18 -6,-20 2,-12 C4,-18 10,-20 14,-18 C12,-10 8,-2 0,0 Z'
    yield 18, ring(75, 63, '#7C5BFF', '#5234C8') + f'<circle cx="80" cy="80" r="65" fill="none" stroke="#6FF5E4" stroke-width="3.5"/>\n' + around(3, gem('teal'), 120, (2,)) + place(80, 16, 1, solid('M-26,8 L-30,-12 L-14,-4 L0,-15 L14,-4 L30,-12 L26,8 Z', tone('gold'), 3.5) + ball(0, 1, 4, '#2FE0CF', 3)) + around(6, place(0, -70, .7, solid('M-10,6 C-12,-4 -4,-10 0,-14 C4,-10 12,-4 10,6 Z', tone('gold'), 4)), 60, (1, 3, 5))

# ---------- titles: a plaque in the colour of its rarity, the finer the more hangs on it

TITLES = dict(common='stone', uncommon='leaf', rare='water', elite='violet', hero='pink', epic='red', legend='gold', myth='teal')

def title(rank, colour):
    tails = solid('M34,84 L52,84 L46,122 L36,112 L24,116 Z M94,84 L76,84 L82,122 L92,112 L104,116 Z', tone('red'))
    wings = solid('M26,58 C8,54 4,36 8,22 C18,30 28,34 36,42 Z M102,58 C120,54 124,36 120,22 C110,30 100,34 92,42 Z', tone('gold'), 4) if rank > 3 else ''
    disc = ball(64, 58, 38, tone('gold' if rank > 1 else 'steel', 'round'), 5) + ball(64, 58, 28, tone(colour, 'round'), 3)
    crown = solid('M44,24 L40,6 L54,14 L64,2 L74,14 L88,6 L84,24 Z', tone('gold'), 4) if rank > 5 else ''
    return tails + wings + disc + place(64, 58, 0.92, path(EMBLEMS['star'], '#FFFDF4')) + shine('M32,50 C34,40 40,33 48,29', 5) + crown

# ---------- guilds: eight banners, 160 x 200, and eight signs that lie on them

CUTS = dict(point='M22,24 L138,24 L138,150 L80,190 L22,150 Z', tails='M22,24 L138,24 L138,188 L108,160 L80,186 L52,160 L22,188 Z', shield='M22,24 L138,24 L138,120 C138,160 110,180 80,190 C50,180 22,160 22,120 Z', torn='M22,24 L138,24 L138,176 L122,160 L110,184 L94,164 L82,190 L66,166 L50,186 L40,162 L22,178 Z',
            flat='M22,24 L138,24 L138,180 L22,180 Z', leaf='M22,24 L138,24 L138,90 C138,140 112,164 80,192 C48,164 22,140 22,90 Z', steps='M22,24 L138,24 L138,150 L116,150 L116,170 L98,170 L98,188 L62,188 L62,170 L44,170 L44,150 L22,150 Z', swallow='M22,24 L138,24 L138,190 L80,150 L22,190 Z')
# Cloth, its shade, a second colour for the border, the cut, and what is woven into the cloth.
FLAGS = [('#C63D2C', '#96281C', '#F2C04E', 'point', 'plain'), ('#2C9C7F', '#1C6E58', '#F1E7D0', 'tails', 'plain'), ('#D8A23C', '#A87420', '#8E2F22', 'shield', 'dots'), ('#7C8C98', '#56646E', '#E6EEF2', 'torn', 'plain'),
         ('#3C86D0', '#255C98', '#FFFFFF', 'swallow', 'waves'), ('#E07AA8', '#B04C7C', '#FFF0B4', 'leaf', 'rays'), ('#7A55D0', '#54369C', '#E6D8FF', 'steps', 'stripes'), ('#22303C', '#131C26', '#6FF5E4', 'point', 'rays')]

def flag(cloth, shade, border, cut, woven):
    d = CUTS[cut]
    inner = place(80, 100, 0.86, f'<path transform="translate(-80 -102)" d="{d}" fill="none" stroke="{border}" stroke-width="5" stroke-linejoin="round"/>\n')
    pattern = dict(plain='', dots=''.join(circle(44 + 24*(i % 4) , 52 + 30*(i // 4), 6, border, 0.4) for i in range(16) if i not in (12, 15)), stripes=path('M44,26 L60,26 L60,168 L44,150 Z M100,26 L116,26 L116,150 L100,168 Z', border, 0.35),
                   waves=line('M26,50 C40,40 52,60 66,50 C80,40 94,60 108,50 C118,42 128,48 134,50 M26,136 C40,126 52,146 66,136 C80,126 94,146 108,136 C118,128 128,134 134,136', border, 6, 0.45),
                   rays=''.join(path(f'M80,96 L{80+56*math.cos(a):.0f},{96+60*math.sin(a):.0f} L{80+56*math.cos(a+.26):.0f},{96+60*math.sin(a+.26):.0f} Z', border, 0.3) for a in (math.pi*i/6 for i in range(12))))[woven]
    return solid(d, cloth) + path({'swallow': 'M98,24 L138,24 L138,190 L98,163 Z', 'tails': 'M98,24 L138,24 L138,188 L108,160 L98,169 Z', 'steps': 'M98,24 L138,24 L138,150 L116,150 L116,170 L98,170 Z', 'flat': 'M98,24 L138,24 L138,180 L98,180 Z', 'torn': 'M98,24 L138,24 L138,176 L122,160 L110,184 L98,169 Z'}.get(cut, 'M98,24 L138,24 L138,128 C132,154 114,168 98,178 Z' if cut != 'point' else 'M98,24 L138,24 L138,150 L98,177 Z'), shade) + pattern + inner + \
        solid('M12,10 L148,10 L148,24 L12,24 Z', tone('gold', 'flat'), 4) + ball(11, 17, 9, tone('gold', 'round'), 4) + ball(149, 17, 9, tone('gold', 'round'), 4)

def shapes():
    petal = lambda t, k: place(0, 34, k, solid('M0,0 C-17,-18 -16,-44 0,-64 C16,-44 17,-18 0,0 Z', tone('paper'), 4/k), turn=t)
    yield signs.sabre(0, 0, 1, -48, 'ivory') + signs.sabre(0, 0, 1, 48, 'ivory', flip=True)
    yield petal(-72, .8) + petal(72, .8) + petal(-40, .92) + petal(40, .92) + petal(0, 1.08) + line('M-34,42 C-14,50 14,50 34,42', INK, 11) + line('M-34,42 C-14,50 14,50 34,42', '#F2C04E', 5)
    # Two dragons chase one pearl.
    dragon = solid('M-6,46 C-34,44 -50,20 -44,-6 C-40,-28 -22,-44 0,-42 L8,-50 L10,-40 C18,-38 22,-32 22,-26 L8,-24 L2,-28 C-12,-30 -26,-20 -28,-4 C-30,12 -20,28 -4,32 L4,38 Z', tone('gold'), 4) + line('M-39,-10 L-31,-8 M-41,4 L-33,5 M-36,20 L-29,16 M-25,33 L-20,26 M-31,-27 L-24,-21', '#9A661C', 3.5) + circle(6, -35, 2.6, INK)
    yield dragon + place(0, 0, 1, dragon, turn=180) + ball(0, 0, 10, tone('red', 'round'), 4)
    yield solid('M-34,-44 C-22,-46 -14,-40 -12,-34 L12,-34 C14,-40 22,-46 34,-44 C44,-40 44,-26 38,-18 C46,0 40,24 22,36 C10,44 -10,44 -22,36 C-40,24 -46,0 -38,-18 C-44,-26 -44,-40 -34,-44 Z', tone('fire', 'flat')) + path('M-22,14 C-10,6 10,6 22,14 C20,32 10,40 0,40 C-10,40 -20,32 -22,14 Z', '#FFF8E6') + line('M-10,-30 L10,-30 M-7,-22 L7,-22 M0,-32 L0,-16 M-38,4 L-26,6 M-34,16 L-26,15 M38,4 L26,6 M34,16 L26,15', INK, 4.5) + \
        path('M-26,-10 L-9,-2 L-22,4 Z M26,-10 L9,-2 L22,4 Z', '#FFF6C8', stroke=INK, width=3) + path('M-8,12 L8,12 L0,21 Z', INK) + line('M0,20 L0,27 M-11,31 C-5,32 -1,30 0,26 C1,30 5,32 11,31', INK, 4)
    yield solid('M-46,-18 C-34,-40 -14,-44 4,-34 L8,-14 C16,-26 22,-42 36,-44 C42,-44 44,-38 42,-34 L54,-30 L40,-27 C34,-14 30,2 18,12 L12,30 L18,50 M12,14 C-6,18 -22,10 -30,-2 L-48,2 L-38,-8 Z', tone('ivory')) + path('M-46,-18 C-34,-40 -14,-44 4,-34 L6,-24 C-10,-28 -30,-24 -38,-8 Z', '#2A3A48') + line('M10,14 L4,48 M14,12 L20,46', INK, 8) + line('M10,14 L4,48 M14,12 L20,46', '#E0A03C', 3.5) + circle(37, -37, 3, '#D8442F')
    yield dict(signs.skills())[8]
    yield signs.peak(-24, 34, 52, 56, 'jade') + signs.peak(24, 34, 52, 64, 'jade') + signs.peak(0, 38, 60, 88, 'jade') + line('M-46,42 L46,42', INK, 11) + line('M-46,42 L46,42', '#FFF8E6', 5)
    yield ball(0, 0, 42, '#FFF8E6', 5) + path('M0,-42 A42,42 0 0 1 0,42 A21,21 0 0 1 0,0 A21,21 0 0 0 0,-42 Z', '#22303B') + circle(0, -21, 7, '#22303B') + circle(0, 21, 7, '#FFF8E6') + shine('M-33,-12 C-31,-20 -26,-27 -19,-31', 5)

def music():
    stick_up = lambda t, x: place(x, 26, 1, stick('M0,-20 L0,20', '#C98A4E', 7) + ball(0, 22, 7, '#FFF8E6'), turn=t)
    yield place(64, 74, 1.16, signs.barrel('red')) + stick_up(-40, 40) + stick_up(40, 88)
    yield stick('M64,70 L64,122', '#B5814E', 9) + line('M30,48 C10,52 10,66 16,74 M98,48 C118,52 118,66 112,74', INK, 9) + line('M30,48 C10,52 10,66 16,74 M98,48 C118,52 118,66 112,74', '#D8442F', 3.5) + ball(16, 78, 6, tone('gold', 'round')) + ball(112, 78, 6, tone('gold', 'round')) + ball(64, 48, 36, tone('jade', 'round'), 5) + ball(64, 48, 25, '#FFF3D0', 3) + emblem('heart', 64, 49, 0.82, '#D8442F')
    yield stick('M16,118 L16,12 M112,118 L112,12 M8,14 L120,14', '#8E2F22', 9) + line('M44,18 L44,36 M84,18 L84,36', '#FFF3D0', 4) + ball(64, 66, 38, tone('gold', 'round'), 5) + f'<circle cx="64" cy="66" r="26" fill="none" stroke="#9A661C" stroke-width="4"/>\n' + ball(64, 66, 11, tone('gold'), 3) + shine('M33,58 C36,46 44,38 54,34', 6)
    yield place(64, 62, 0.9, solid('M-58,-10 L58,-10 L58,10 L-58,10 Z', tone('leaf', 'flat')) + line('M-34,-9 L-34,9 M36,-9 L36,9', '#2F6B1F', 5) + ''.join(circle(x, 0, 4.5, INK) for x in (-46, -20, -4, 12, 26, 46)) + solid('M46,12 C40,24 50,30 46,42 L58,42 C60,30 54,24 56,12 Z', '#D8442F', 4), turn=-28) + emblem('star', 40, 34, 0.6, '#8FE4FF') + emblem('star', 92, 96, 0.44, '#8FE4FF')

def draw():
    for rank, body in frames(): item(f'frame_{rank:02}', f'<g transform="translate(5 5) scale(0.9375)">\n{body}</g>\n', folder='profile', size=160)
    item('ground', ball(80, 80, 68, '#22303C', 5) + f'<circle cx="80" cy="80" r="60" fill="#2F4450"/>\n' + path('M21,86 C44,74 66,88 88,98 C108,106 128,100 139,90 A60,60 0 0 1 21,86 Z', '#1C2833'), folder='profile', size=160)
    for rank, (name, colour) in enumerate(TITLES.items()): item(f'title_{name}', title(rank, colour), folder='profile')
    for i, look in enumerate(FLAGS):
        drawn = flag(*look)
        picture(f'pictures/guild/flag_{i+1}', 160, 200, [used[id] for id in sorted(used)], drawn)
    for i, sign in enumerate(shapes()): item(f'shape_{i+1}', place(64 - 4*(i == 4), 64, 0.98 if i in (0, 4) else 1.1, sign), folder='guild')
    for i, body in enumerate(music()): item(f'music_{i+1}', body, folder='guild')
