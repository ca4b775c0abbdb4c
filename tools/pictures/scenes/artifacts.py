"""The seven artifacts in ten tiers: the stone and metal take the tier's colour, and more and more shines around them."""
from ink import *
from scenes.stats import RANKS
from signs import BOLT, burst, drop, flame

def halo(tier):
    """Nothing at first, then sparks, a ring, rays, and at last two crowns of rays."""
    sparks = spark(-48, -44, 10, '#FFF6C8') + spark(48, 44, 9, '#FFF6C8') if tier in (2, 3) else ''
    if tier < 4: return sparks
    ring = f'<circle cx="0" cy="0" r="49" fill="none" stroke="{INK}" stroke-width="14"/>\n<circle cx="0" cy="0" r="49" fill="none" stroke="#F2C04E" stroke-width="6"/>\n'
    beads = ''.join(ball(n(49*math.cos(a)), n(49*math.sin(a)), 5.5, tone(RANKS[min(tier, 7)], 'round'), 3) for a in (math.pi*(i/2 + 0.25) for i in range(4)))
    if tier < 6: return ring + beads
    rays = burst(60, 12, 'gold', deep=0.84) if tier < 8 else burst(61, 16, 'gold' if tier == 9 else 'teal', deep=0.8)
    return rays + ball(0, 0, 43, '#22303C' if tier < 9 else '#43205C', 4) + (f'<circle cx="0" cy="0" r="38" fill="none" stroke="#FFE27A" stroke-width="3"/>\n' if tier > 7 else '')

def compass(c): return ball(0, 4, 42, tone(c, 'round'), 5) + ball(0, 4, 30, '#FFF3D0', 3) + ''.join(line(f'M{24*x},{4+24*y} L{29*x},{4+29*y}', INK, 4) for x, y in ((1, 0), (-1, 0), (0, 1), (0, -1))) + place(0, 4, 1, solid('M0,-25 L8,0 L-8,0 Z', '#D8442F', 2.5) + solid('M0,25 L8,0 L-8,0 Z', '#5A6E82', 2.5), turn=34) + line('M28,-20 L16,-8 L22,0 L10,12', INK, 4) + solid('M-9,-48 L9,-48 L9,-36 L-9,-36 Z', tone('gold'), 4)
def mirror(c): return solid('M-8,28 L8,28 L10,54 L-10,54 Z', tone('wood'), 4.5) + ball(0, -8, 42, tone(c, 'round'), 5) + ball(0, -8, 30, '#32465A', 3) + place(0, -8, 1, path(swirl(25, 1.4, 9), '#BFE0EA')) + ''.join(ball(n(36*math.cos(a)), n(-8 + 36*math.sin(a)), 3, '#FFE9A6', 1.5) for a in (math.pi*(i/4 + 0.125) for i in range(8)))
def sunlamp(c): return burst(33, 10, 'bolt', 0, -16, 0.66) + ball(0, -16, 17, tone('fire', 'round'), 3.5) + solid('M-44,8 L44,8 C42,28 26,36 14,38 L14,44 L28,52 L-28,52 L-14,44 L-14,38 C-26,36 -42,28 -44,8 Z', tone(c)) + solid('M-50,2 L50,2 L48,14 L-48,14 Z', tone('gold', 'flat'), 4)
def gourd(c): return solid('M-6,-36 L-4,-52 L8,-50 L7,-36 Z', tone('wood'), 4) + solid('M0,-38 C18,-38 24,-22 16,-10 C34,-4 42,12 38,28 C32,46 16,52 0,52 C-16,52 -32,46 -38,28 C-42,12 -34,-4 -16,-10 C-24,-22 -18,-38 0,-38 Z', tone(c, 'round')) + solid('M-20,-15 L20,-15 L19,-4 L-19,-4 Z', tone('red', 'flat'), 3.5) + line('M16,-8 C26,0 20,10 28,18', '#D8442F', 5) + place(-2, 24, 1, drop(0, 0, 0.82, 0, 'ice')) + shine('M-29,16 C-28,8 -24,3 -19,1', 5)
def fan(c):
    feather = lambda t: place(0, 40, 1, solid('M0,-8 C-17,-30 -19,-64 0,-90 C19,-64 17,-30 0,-8 Z', tone(c), 4) + line('M0,-16 L0,-74', TONES[c][2], 3.5) + circle(0, -72, 5.5, '#FFF8E6'), turn=t)
    return feather(-58) + feather(58) + feather(-30) + feather(30) + feather(0) + solid('M-7,22 L7,22 L9,56 L-9,56 Z', tone('wood'), 4) + ball(0, 26, 12, tone('gold', 'round'), 4)
def nail(c): return place(24, -8, 0.82, solid(BOLT, tone('bolt'), 5)) + place(-24, 10, 0.62, solid(BOLT, tone('bolt'), 6), flip=True) + solid('M-12,-34 L12,-34 L8,24 L0,56 L-8,24 Z', tone(c)) + solid('M-26,-50 L26,-50 L28,-34 L-28,-34 Z', tone(c, 'flat')) + line('M-9,-16 L9,-10 M-8,-2 L8,4 M-7,12 L7,18', TONES[c][2], 4)
def seal(c): return solid('M-24,4 L-14,-28 L-6,-20 L4,-50 L14,-24 L18,-28 L28,4 Z', tone(c)) + path('M-4,-28 L4,-50 L12,-28 L6,-32 L2,-26 Z', '#FFFFFF') + solid('M-38,0 L38,0 L38,34 L-38,34 Z', tone(c, 'flat')) + line('M-26,10 L-26,24 L-12,24 L-12,10 L-2,10 M2,24 L12,24 L12,10 L26,10 L26,24', TONES[c][2], 4.5) + solid('M-42,34 L42,34 L42,50 L-42,50 Z', tone('red' if c != 'red' else 'gold', 'flat'), 4)

def draw():
    for part, thing in enumerate((compass, mirror, sunlamp, gourd, fan, nail, seal)):
        for tier in range(10):
            colours = RANKS[tier] if tier < 8 else 'lilac' if tier == 8 else 'fire'
            whole(f'artifact_{part}_{tier}', place(64, 64, 1, halo(tier) + place(0, 0, (0.9 if thing == fan else 1.06) if tier < 4 else 0.84 if tier < 6 else 0.7, thing(colours))), folder='artifacts')
