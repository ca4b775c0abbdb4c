"""What the hero grows by: ranks, perks, altars, research, inner pearls, offerings, spirits, masteries and the codex."""
from ink import *
from scenes.items import coin
from scenes.missions import laurel, painted, scroll
from scenes.profile import shapes
from scenes.stats import RANKS, heart, up
from signs import barrel, bolt, burst, flame, ghost, lamp, leaf, peak, puff, sabre, skills, spike, star, sweep, sword, wings

SHAPES, SKILLS = list(shapes()), dict(skills())

# ---------- ranks: each third one brings a finer medal; beads count within it

def bindle(): return place(0, 0, 1, stick('M-40,44 L30,-40', '#B5814E', 8)) + solid('M4,-34 C18,-50 44,-42 46,-20 C50,2 36,14 18,12 C0,10 -8,-14 4,-34 Z', tone('red', 'round')) + ''.join(circle(x, y, 4, '#FFF3D0') for x, y in ((16, -24), (32, -26), (24, -8), (38, -8), (10, -8))) + solid('M18,-38 L8,-52 L22,-46 L34,-54 L30,-38 Z', tone('red'), 4)
def sandals():
    one = solid('M0,-38 C18,-38 21,-18 17,-2 C15,10 18,36 0,38 C-18,36 -15,10 -17,-2 C-21,-18 -18,-38 0,-38 Z', tone('sand')) + line('M-13,4 C-12,-10 -4,-18 0,-24 C4,-18 12,-10 13,4', '#C8402F', 6)
    return place(-22, 4, 1, one, turn=-10) + place(22, -4, 1, one, turn=10)
def hat(): return solid('M-52,18 C-30,4 -14,-22 0,-36 C14,-22 30,4 52,18 C30,32 -30,32 -52,18 Z', tone('sand')) + line('M-36,16 C-20,4 -8,-14 0,-30 M-12,22 C-8,4 -2,-14 0,-30 M14,22 C10,4 4,-14 0,-30 M36,16 C20,4 8,-14 0,-30', '#A87844', 3.5) + line('M-26,27 C-20,44 -6,48 0,48 C6,48 20,44 26,27', '#D8442F', 5)
def seated(): return solid('M0,-12 C18,-10 24,6 28,18 C48,20 52,36 36,40 C12,46 -12,46 -36,40 C-52,36 -48,20 -28,18 C-24,6 -18,-10 0,-12 Z', tone('fire')) + line('M-26,32 C-10,24 10,24 26,32 M-14,-8 L12,20', '#9C2A1E', 4.5) + ball(0, -28, 17, tone('skin', 'round'), 4.5) + line('M-9,-26 C-7,-23 -5,-23 -3,-26 M3,-26 C5,-23 7,-23 9,-26', INK, 3.5) + ball(0, -48, 6, INK, 1)
def sun(): return burst(52, 12, 'bolt', deep=0.68) + ball(0, 0, 29, tone('fire', 'round'), 4) + line('M-14,-4 C-12,-9 -7,-9 -5,-4 M5,-4 C7,-9 12,-9 14,-4 M-10,9 C-4,15 4,15 10,9', INK, 4)
def peach(): return solid('M0,-26 C20,-46 50,-26 46,6 C44,32 18,44 0,50 C-18,44 -44,32 -46,6 C-50,-26 -20,-46 0,-26 Z', tone('pink', 'round')) + line('M0,-26 C-10,-6 -8,24 0,46', '#B0446E', 4.5) + leaf(18, -36, 0.56, 0) + leaf(-20, -34, 0.5, -84) + shine('M-36,0 C-36,-12 -30,-20 -22,-22', 5)
def moon(): return solid('M14,-48 C-24,-48 -48,-22 -46,8 C-44,38 -12,54 18,42 C-4,34 -16,16 -14,-6 C-12,-26 -2,-40 14,-48 Z', tone('bolt')) + puff(12, 26, 0.86) + star(26, -18, 0.72, 'gold')
def crown(colours='gold', gems='red'): return solid('M-44,30 L-50,-24 L-24,-2 L0,-44 L24,-2 L50,-24 L44,30 Z', tone(colours)) + solid('M-46,24 L46,24 L44,42 L-44,42 Z', tone(gems, 'flat'), 4) + ''.join(ball(x, y, 6, tone(gems, 'round'), 3.5) for x, y in ((-50, -26), (0, -46), (50, -26))) + ball(0, 14, 8, tone('teal', 'round'), 3.5)
def galaxy(): return ''.join(place(0, 0, 1, solid('M4,-12 C20,-22 30,-38 18,-54 C46,-46 50,-16 30,4 Z', tone('teal'), 4), turn=72*i) for i in range(5)) + star(0, 0, 1.5, 'gold')

def ranks():
    """The sign of each rank."""
    yield from (bindle(), sandals(), hat())
    yield from (SKILLS[6], sword(0, 0, 1.08, -90, cord='#D8442F'), sabre(2, 4, 1.08, -31) + sabre(-2, 4, 1.08, 31, flip=True))
    yield from (scroll('charm', 'violet'), seated(), SHAPES[7])
    yield from (SHAPES[6], SHAPES[1], SHAPES[2])
    yield from (sun(), wings('ivory') + ball(0, 0, 17, tone('gold', 'round')) + spark(0, 0, 14), lamp('red', '#FFE9A6') + spark(0, 0, 14))
    yield from (peach(), SHAPES[4], moon())
    yield from (SHAPES[3], crown(), galaxy())

def medal(order):
    ring = lambda rim, ground, r=44: ball(64, 56, r, tone(rim, 'round'), 5) + ball(64, 56, r - 9, ground, 3)
    ribbon = lambda c: solid('M34,78 L52,88 L46,122 L36,112 L22,116 Z M94,78 L76,88 L82,122 L92,112 L106,116 Z', tone(c))
    if order == 0: return line('M64,14 L64,4', INK, 12) + line('M64,14 L64,4', '#D8442F', 6) + solid('M40,12 L88,12 L108,34 L108,100 L20,100 L20,34 Z', tone('wood')) + path('M42,22 L86,22 L98,38 L98,90 L30,90 L30,38 Z', '#F3E0BC', stroke=INK, width=3)
    if order == 1: return solid('M64,4 C82,12 98,15 112,15 C116,62 98,92 64,108 C30,92 12,62 16,15 C30,15 46,12 64,4 Z', tone('steel')) + path('M64,16 C78,22 90,25 101,25 C103,60 90,84 64,96 C38,84 25,60 27,25 C38,25 50,22 64,16 Z', '#7C2A22', stroke=INK, width=3)
    if order == 2: return ribbon('water') + solid(polygon([(64 + 51*math.cos(a), 56 + 51*math.sin(a)) for a in (math.pi*(i/4 + 0.125) for i in range(8))]), tone('ember')) + ball(64, 56, 37, '#FFF3D0', 3)
    if order == 3: return ribbon('violet') + solid('M24,46 C10,44 5,26 8,12 C16,22 28,22 38,30 Z M104,46 C118,44 123,26 120,12 C112,22 100,22 90,30 Z', tone('lilac'), 4) + ring('violet', '#2C2464')
    if order == 4: return place(64, 58, 0.96, laurel()) + ring('gold', '#1F7A6A', 37)
    if order == 5: return ''.join(place(64, 56, 1, solid('M-17,-36 C-20,-50 -8,-56 0,-60 C8,-56 20,-50 17,-36 Z', tone('pink'), 4), turn=40*i) for i in range(9)) + ring('pink', '#FFF6E6', 43)
    return place(64, 56, 1, burst(60, 14, 'gold', deep=0.78)) + ring('red', '#3A1420', 44)

def rank(id, sign):
    order, step = divmod(id, 3)
    beads = ''.join(ball(n(64 + 19*(i - step/2)), 110, 7, tone('gold' if order > 3 else 'red', 'round'), 4) for i in range(step + 1))
    return medal(order) + place(64, 55, 0.62 if order else 0.58, sign) + beads

# ---------- perks: a slice of the tree, coloured by its step

def arm(): return solid('M-50,46 L-50,10 C-44,-8 -24,-20 -8,-10 C0,-5 4,2 7,8 L6,-14 L34,-14 C44,2 50,24 38,38 C26,50 0,44 -14,42 C-28,40 -40,44 -50,46 Z', tone('skin')) + line('M-34,6 C-26,-4 -14,-4 -6,6 M10,30 C18,32 28,28 31,18', '#8A5432', 5) + solid('M4,-16 L37,-16 L38,-3 L5,-3 Z', tone('red', 'flat'), 4) + \
    solid('M0,-18 C-6,-24 -6,-40 2,-44 C8,-52 32,-52 37,-44 C44,-38 42,-20 36,-14 C28,-8 8,-8 0,-18 Z', tone('skin')) + line('M9,-45 L9,-33 M19,-47 L19,-34 M29,-45 L29,-33', INK, 4)
def cuirass(): return solid('M-40,-40 L-20,-46 C-12,-32 12,-32 20,-46 L40,-40 L36,-8 C40,10 36,30 30,44 L-30,44 C-36,30 -40,10 -36,-8 Z', tone('ember')) + line('M0,-32 L0,40 M-30,-6 C-18,4 -6,4 0,-2 C6,4 18,4 30,-6 M-30,18 L30,18', '#7A2A14', 4.5) + solid('M-34,28 L34,28 L32,42 L-32,42 Z', tone('gold', 'flat'), 3.5)
def breath(): return SHAPES[1]
def edge(): return place(-12, 14, 1.36, sword(0, 0, 1, -45, cord='#D8442F')) + spark(36, -34, 24, '#FFF6C8')
def mind(): return SKILLS[105]
def hide(): return solid('M-24,-46 L-8,-34 L8,-34 L24,-46 L34,-30 L50,-24 L38,0 L46,26 L26,30 L16,48 L0,38 L-16,48 L-26,30 L-46,26 L-38,0 L-50,-24 L-34,-30 Z', tone('sand')) + line('M-16,-20 L18,20', '#7A5432', 5) + ''.join(line(f'M{x-8},{y+8} L{x+8},{y-8}', '#C8402F', 5) for x, y in ((-12, -15), (0, -1), (12, 13)))
def shoe(): return solid('M-30,-34 L0,-38 L6,-8 C18,4 44,4 48,22 L48,32 L-34,32 C-38,8 -30,-8 -30,-34 Z', tone('red')) + solid('M-36,28 L50,28 L48,42 L-34,42 Z', tone('paper', 'flat'), 4) + solid('M-24,2 C-50,0 -58,-18 -56,-38 C-46,-30 -34,-30 -24,-18 Z', tone('ivory'), 4) + line('M4,-18 L14,-24 M10,-6 L20,-12', '#FFF3D0', 5)
def arrow(x, y, turn, s=1): return place(x, y, s, stick('M-40,0 L26,0', '#B5814E', 6) + solid('M20,-12 L46,0 L20,12 L26,0 Z', tone('steel'), 4) + solid('M-50,-12 L-34,-12 L-26,0 L-34,12 L-50,12 L-42,0 Z', tone('red'), 3.5), turn=turn)
def dodged(): return arrow(2, -26, 14, 0.94) + arrow(-4, 30, -14, 0.94) + line('M-44,2 C-28,-12 -12,14 4,0 C16,-10 30,10 44,0', INK, 15) + line('M-44,2 C-28,-12 -12,14 4,0 C16,-10 30,10 44,0', '#9AE6C0', 7)
def pack(): return place(-22, 16, 1, painted('paw', 'gold', 1.15)) + place(24, 18, 1, painted('paw', 'pink', 1.15)) + place(0, -24, 1, painted('paw', 'ivory', 1.3))
def charms():
    slip = lambda x, y, t: place(x, y, 1, solid('M-14,-32 L14,-32 L14,32 L-14,32 Z', tone('bolt'), 4) + line('M0,-22 L0,20 M-7,-12 L7,-12 M-7,2 L7,2 M-6,14 L0,22 L6,14', '#C8402F', 4), turn=t)
    return slip(-26, 4, -20) + slip(26, 4, 20) + slip(0, -2, 0)
def well(): return stick('M-32,10 L-32,-30 M32,10 L32,-30', '#8A5A34', 7) + solid('M-50,-24 C-30,-34 -12,-44 0,-52 C12,-44 30,-34 50,-24 Z', tone('red')) + line('M0,-24 L0,-6', '#FFF3D0', 4) + solid('M-10,-8 L10,-8 L8,8 L-8,8 Z', tone('wood'), 4) + solid('M-42,8 L42,8 L36,46 L-36,46 Z', tone('stone')) + path('M-34,8 L34,8 L30,18 L-30,18 Z', '#5FB6EC', stroke=INK, width=3) + line('M-36,30 L36,30 M-12,20 L-12,30 M14,20 L14,30 M0,32 L0,44', '#5A6A76', 3.5)
def mercy(): return sweep(44, -60, 120, 20, tone('night')) + place(-6, 0, 1.02, sword(0, 0, 1, 90, 'ice', '#2A3A48')) + spark(34, -30, 12)
def cat(): return solid('M-36,-46 L-14,-30 L14,-30 L36,-46 C46,-20 44,10 36,24 C22,44 -22,44 -36,24 C-44,10 -46,-20 -36,-46 Z', tone('night')) + path('M-28,-4 C-22,-14 -10,-12 -8,0 C-14,8 -26,6 -28,-4 Z M28,-4 C22,-14 10,-12 8,0 C14,8 26,6 28,-4 Z', '#FFE25A') + line('M-18,-8 L-18,2 M18,-8 L18,2', INK, 5) + path('M-5,12 L5,12 L0,18 Z', '#FF9BC8') + line('M-16,16 L-40,12 M-16,22 L-38,26 M16,16 L40,12 M16,22 L38,26', '#DCE8F2', 3) + path('M-30,-36 L-20,-28 L-32,-22 Z M30,-36 L20,-28 L32,-22 Z', '#FF9BC8')
PERKS = dict(atkRate=arm, hpRate=cuirass, healRate=breath, dmgRateBasic=edge, dmgReduce=hide, dmgRateSkillActive=mind, buffAttackSpd=shoe, rangeEvasion=dodged, buffPetSpd=pack, lastStand=lambda: SHAPES[3], dmgBlock=charms, healCap=well, execute=mercy, dmgImmune=cat, healBasicAttackCount=lambda: SKILLS[27])
def perk(step, sign):
    bark = polygon([(64 + r*math.cos(a), 64 + r*math.sin(a)) for i in range(24) for a, r in [(math.pi*i/12, 57 if i % 2 else 53)]])
    return solid(bark, tone('bark'), 4.5) + ball(64, 64, 45, '#EBC592', 3) + f'<circle cx="64" cy="64" r="40" fill="none" stroke="#B98A58" stroke-width="3"/>\n' + circle(64, 64, 36, TONES[('leaf', 'water', 'violet', 'red', 'gold')[step]][2]) + place(64, 64, 0.76, sign)

# ---------- altars: what lies on the stone tells whom it serves

def flute(): return place(0, 0, 1, solid('M-52,-9 L52,-9 L52,9 L-52,9 Z', tone('leaf', 'flat')) + line('M-30,-8 L-30,8 M30,-8 L30,8', '#2F6B1F', 5) + ''.join(circle(x, 0, 4.5, INK) for x in (-40, -14, 2, 18, 42)), turn=-24) + place(24, -30, 1, painted('gust', 'wind', 0.9))
def wealth(): return place(0, 0, 1, coin(-24, 20, 0.8) + coin(24, 20, 0.8) + coin(0, -12, 0.9))
def butterfly():
    wing = solid('M2,-4 C14,-40 50,-46 52,-20 C54,-2 30,6 2,2 Z M2,2 C26,4 42,18 34,34 C24,46 6,30 2,8 Z', tone('lilac'), 4.5) + circle(36, -20, 7, '#FF9BC8') + circle(24, 22, 5, '#FFE25A')
    return wing + place(0, 0, 1, wing, flip=True) + line('M0,-20 C-4,-34 -12,-40 -18,-42 M0,-20 C4,-34 12,-40 18,-42', INK, 4) + solid('M0,-22 C7,-20 6,20 0,32 C-6,20 -7,-20 0,-22 Z', tone('night'), 3)
def giant(): return solid('M-24,-44 L24,-44 C40,-40 42,-10 36,8 C34,32 16,46 0,46 C-16,46 -34,32 -36,8 C-42,-10 -40,-40 -24,-44 Z', tone('stone')) + solid('M-36,-16 L36,-16 L34,-4 L-34,-4 Z', '#5A6A76', 3) + circle(-15, 4, 5.5, '#FFE25A') + circle(15, 4, 5.5, '#FFE25A') + solid('M-7,-2 L7,-2 L10,16 L-10,16 Z', tone('stone'), 3) + line('M-16,28 L16,28', INK, 5) + path('M-14,28 L-8,18 L-4,28 Z M14,28 L8,18 L4,28 Z', '#FFFFFF')
def horde(): return arrow(-20, 2, -116, 0.86) + arrow(20, 2, -64, 0.86) + arrow(0, -2, -90, 1)
ALTARS = [('red', lambda: sword(0, -4, 1.1, 90, cord='#D8442F')), ('pink', peach), ('leaf', flute), ('gold', wealth), ('water', lambda: scroll('star', 'water')), ('stone', giant), ('ember', horde), ('violet', butterfly)]
def altar(colours, sign):
    return place(64, 42, 0.74, sign) + solid('M24,92 L104,92 L110,120 L18,120 Z', tone('stone')) + solid('M8,76 L120,76 L114,94 L14,94 Z', tone('stone', 'flat')) + solid('M42,76 L86,76 L86,106 L64,118 L42,106 Z', tone(colours, 'flat'), 4) + line('M48,100 L64,109 L80,100', '#FFE9A6', 4) + shine('M18,81 L34,81', 4)

# ---------- research: what lies on the desk

def lens(sign, colours): return place(0, 0, 1, stick('M28,28 L48,48', '#8A5A34', 13) + ball(-8, -8, 40, tone('gold', 'round'), 5) + ball(-8, -8, 30, '#E4F6FC', 3) + place(-8, -8, 1, painted(sign, colours, 1.2), turn=-42 if sign == 'sword' else 0) + shine('M-32,-14 C-30,-24 -24,-30 -16,-32', 5))
def steam(x, s=1): return place(x, -30, s, line('M0,10 C-10,2 10,-6 0,-16', INK, 13) + line('M0,10 C-10,2 10,-6 0,-16', '#FFFFFF', 6))
def meal(): return steam(-18) + steam(18) + steam(0, 1.1) + solid('M-44,-10 L44,-10 C44,16 28,30 20,32 L22,44 L-22,44 L-20,32 C-28,30 -44,16 -44,-10 Z', tone('water')) + solid('M-44,-12 C-30,-24 30,-24 44,-12 C30,-2 -30,-2 -44,-12 Z', tone('paper', 'flat'), 4) + line('M-36,8 C-16,18 16,18 36,8', '#FFFFFF', 4.5)
def abacus(): return solid('M-48,-40 L48,-40 L48,40 L-48,40 Z', tone('wood')) + path('M-38,-30 L38,-30 L38,30 L-38,30 Z', '#FFF3D0', stroke=INK, width=3) + line('M-38,-8 L38,-8', '#7C5230', 6) + line('M-26,-30 L-26,30 M0,-30 L0,30 M26,-30 L26,30', '#7C5230', 3) + ''.join(ball(x, y, 7.5, tone(c, 'round'), 3) for x, y, c in ((-26, -20, 'red'), (0, -18, 'red'), (26, -20, 'red'), (-26, 6, 'gold'), (-26, 22, 'gold'), (0, 22, 'gold'), (26, 4, 'gold'), (26, 20, 'gold')))
def diary(): return place(0, 0, 1, solid('M-36,-44 L36,-44 L36,44 L-36,44 Z', tone('leaf')) + path('M-36,-44 L-24,-44 L-24,44 L-36,44 Z', '#2F6B1F') + solid('M-14,-30 L26,-30 L26,-2 L-14,-2 Z', '#FFF3D0', 3) + line('M-6,-21 L18,-21 M-6,-11 L10,-11', '#B59A6A', 4) + place(8, 20, 1, painted('sandal', 'sand', 0.8)), turn=-7) + place(34, 14, 1, stick('M10,-40 L-4,16', '#E2452F', 6) + solid('M-8,12 L1,16 L-6,30 Z', '#F3E6C4', 3))
def sheets(): return ''.join(place(x, y, 1, solid('M-32,-40 L32,-40 L32,40 L-32,40 Z', tone(c), 4.5), turn=t) for x, y, t, c in ((-8, 4, -16, 'sand'), (4, 2, -4, 'cloud'), (8, 0, 9, 'paper'))) + place(8, 0, 1, line('M-18,-22 L18,-22 M-18,-8 L18,-8 M-18,6 L6,6', '#8A7A5A', 4.5), turn=9) + spark(36, -38, 14, '#FFF6C8')
def candle(): return flame(0, -30, 0.5, 'fire') + solid('M-14,-6 C-8,-12 8,-12 14,-6 L14,30 L-14,30 Z', tone('ivory')) + path('M-14,-6 L-8,-8 L-6,10 C-8,16 -14,14 -14,8 Z', '#FFFFFF') + solid('M-40,28 L40,28 C36,46 -36,46 -40,28 Z', tone('gold', 'flat')) + f'<circle cx="46" cy="30" r="9" fill="none" stroke="{INK}" stroke-width="12"/>\n<circle cx="46" cy="30" r="9" fill="none" stroke="#F2C04E" stroke-width="4.5"/>\n' + star(-34, -26, 0.4) + star(34, -34, 0.5)
def desk(): return solid('M-44,4 L-30,4 L-32,44 L-42,44 Z M44,4 L30,4 L32,44 L42,44 Z', tone('bark'), 4) + solid('M-28,6 L28,6 L28,24 L-28,24 Z', tone('wood'), 4) + circle(0, 15, 4, '#F2C04E') + solid('M-54,-8 L54,-8 L52,8 L-52,8 Z', tone('wood', 'flat')) + place(-20, -22, 0.5, diary()) + place(24, -26, 0.5, candle())
RESEARCH = dict(dmgRateAll=lambda: place(-4, 4, 1.1, sword(0, 0, 1, -46, cord='#2C74C0')) + spark(32, -32, 20, '#FFF6C8') + spark(-26, -18, 10), hpAndHealRate=meal, gold=abacus, exp=diary, reserchPoint=sheets, accelerate=candle, slot=desk,
                weapon=lambda: lens('sabre', 'steel'), armor=lambda: lens('robe', 'teal'), ring=lambda: lens('ring', 'gold'), wallet=lambda: lens('purse', 'ember'), bell=lambda: lens('bell', 'gold'), sword=lambda: lens('sword', 'violet'))

# ---------- inner pearls: seed, sprout, bloom and pearl in the light of five grades

def neidan(stage, colours):
    light, base, low = TONES[colours]
    ground = solid('M-46,30 C-40,18 40,18 46,30 C38,50 -38,50 -46,30 Z', tone('bark', 'flat'), 4)
    if stage == 0: return ground + solid('M4,-38 C26,-26 32,4 18,24 C8,36 -12,34 -20,20 C-30,0 -20,-28 4,-38 Z', tone(colours, 'round')) + line('M4,-36 C-4,-16 -4,8 4,28', low, 4) + spark(34, -28, 13) + shine('M-16,-4 C-14,-14 -10,-20 -5,-24', 5)
    if stage == 1: return stick('M0,28 C-2,6 4,-6 0,-20', '#4F9C3A', 7) + ground + solid('M-1,-2 C-20,4 -42,-6 -48,-32 C-24,-36 -2,-26 -1,-2 Z', tone(colours)) + solid('M1,-8 C0,-32 20,-48 46,-46 C44,-20 24,-4 1,-8 Z', tone(colours)) + line('M-38,-24 C-24,-20 -12,-12 -6,-6 M36,-38 C24,-32 12,-22 6,-14', low, 3.5) + ball(0, -20, 6, '#FFFFFF', 3.5)
    if stage == 2: return ''.join(place(0, 30, k, solid('M0,4 C-19,-14 -19,-50 0,-72 C19,-50 19,-14 0,4 Z', tone(colours), 4.5), turn=t) for t, k in ((-76, 0.74), (76, 0.74), (-44, 0.9), (44, 0.9), (-20, 1), (20, 1), (0, 1.04))) + solid('M-48,32 C-24,24 24,24 48,32 C36,48 -36,48 -48,32 Z', tone('leaf', 'flat'), 4)
    return solid('M-52,2 C-46,-40 46,-40 52,2 C30,-8 -30,-8 -52,2 Z', tone('stone'), 4.5) + line('M-30,-6 L-22,-26 M-10,-9 L-7,-31 M10,-9 L7,-31 M30,-6 L22,-26', '#5A6A76', 4) + solid('M-52,4 C-30,16 30,16 52,4 C50,34 24,46 0,46 C-24,46 -50,34 -52,4 Z', tone('cloud', 'flat')) + ball(0, 4, 23, tone(colours, 'round'), 5) + circle(-8, -4, 5.5, '#FFFFFF') + spark(36, -34, 12, '#FFF6C8')

# ---------- offerings, pills, trees, spirits, ways

def offering(kind, rank):
    bowl = solid('M-46,4 L46,4 C44,28 28,38 20,40 L24,50 L-24,50 L-20,40 C-28,38 -44,28 -46,4 Z', tone(RANKS[rank])) + solid('M-50,-4 L50,-4 L48,10 L-48,10 Z', tone('gold' if rank != 6 else 'red', 'flat'), 4) + (''.join(ball(x, 24 - abs(x)*0.12, 5, tone('gold' if rank != 6 else 'red', 'round'), 3) for x in ((0,), (-14, 14), (-22, 0, 22))[min(rank//2, 3) - 1]) if rank > 1 else '')
    if kind == 0: return flame(-22, -18, 0.52, 'ember', flip=True) + flame(22, -18, 0.52, 'ember') + flame(0, -24, 0.72) + bowl
    if kind == 1: return ''.join(place(0, 8, k, solid('M0,4 C-17,-14 -17,-46 0,-64 C17,-46 17,-14 0,4 Z', tone('pink'), 5), turn=t) for t, k in ((-62, 0.68), (62, 0.68), (-32, 0.8), (32, 0.8), (0, 0.92))) + bowl
    smoke = 'M0,-32 C-12,-38 12,-46 0,-56'
    return stick('M-20,0 L-26,-30 M0,0 L0,-32 M20,0 L26,-30', '#C8402F', 5, 3.5) + ball(-26, -32, 4, '#FFD659', 3) + ball(26, -32, 4, '#FFD659', 3) + line(smoke, INK, 12) + line(smoke, '#FFFFFF', 6) + bowl

def pill(colours, sign): return solid('M-46,18 L46,18 C42,38 26,46 0,46 C-26,46 -42,38 -46,18 Z', tone('ivory')) + solid('M-52,12 L52,12 L50,24 L-50,24 Z', tone('gold', 'flat'), 4) + ball(0, -12, 33, tone(colours, 'round'), 5) + emblem(sign, 0, -12, 0.98, '#FFFDF4', TONES[colours][2]) + shine('M-24,-18 C-22,-28 -16,-33 -9,-35', 5)

def roots(): return solid('M-16,-44 L16,-44 C14,-20 20,-8 32,-2 C44,4 46,22 54,34 C40,32 32,22 24,14 C24,28 16,38 20,50 C8,44 4,32 4,20 C-2,30 -8,40 -18,48 C-18,34 -16,24 -12,14 C-22,24 -36,30 -52,30 C-42,20 -42,8 -30,0 C-18,-8 -14,-20 -16,-44 Z', tone('wood')) + line('M-6,-36 L-6,-10 M6,-36 L6,-4', '#7C5230', 4) + ''.join(ball(x, y, 5, tone('jade', 'round'), 3) for x, y in ((-38, 22), (10, 36), (40, 22)))
def trunk(): return stick('M-10,-10 L-38,-30 M10,0 L38,-18', '#8A5A34', 9) + leaf(-36, -36, 0.5, -60) + leaf(40, -26, 0.5) + solid('M-20,-50 L20,-50 C16,-20 18,20 28,48 L-28,48 C-18,20 -16,-20 -20,-50 Z', tone('wood')) + line('M-6,-44 C-4,-10 -8,20 -12,40 M8,-40 C8,-24 8,-10 8,-4 M10,24 L14,42', '#7C5230', 4) + ball(4, 10, 9, tone('jade', 'round'), 4)
def canopy(): return solid('M-9,10 L9,10 L14,50 L-14,50 Z', tone('wood')) + solid('M-30,22 C-54,22 -58,-6 -38,-14 C-42,-38 -14,-50 0,-40 C14,-50 42,-38 38,-14 C58,-6 54,22 30,22 C16,30 -16,30 -30,22 Z', tone('jade')) + line('M-30,-4 C-24,4 -14,4 -8,-2 M10,-18 C16,-12 26,-12 32,-18 M0,12 C6,18 18,18 24,10', '#1F9A74', 4) + ''.join(ball(x, y, 6, tone('gold', 'round'), 3) for x, y in ((-14, -24), (22, 0), (-26, 10)))

def spirit(kind, rank):
    halo = ''.join(place(0, 0, 1, solid('M-12,-38 C-14,-48 -4,-50 2,-60 C6,-50 16,-46 12,-36 Z', tone(RANKS[rank]), 4), turn=360/(6 + rank)*i) for i in range(6 + rank)) + ball(0, 0, 42, tone(RANKS[rank], 'round'), 4) + ball(0, 0, 34, '#22303C' if kind else '#CFEFF2', 3)
    eyes = lambda y, c: path(f'M-15,{y} L-4,{y+5} L-12,{y+10} Z M15,{y} L4,{y+5} L12,{y+10} Z', c)
    if kind: return halo + place(0, 0, 0.72, ghost(4, 0, 1, 'lilac'))
    return halo + place(0, 0, 1, peak(-16, 27, 28, 36, 'jade', '') + peak(17, 27, 28, 32, 'jade', '') + peak(0, 28, 46, 56, 'stone')) + eyes(6, '#FFE25A') + line('M-7,21 C-3,24 3,24 7,21', INK, 3.5)

def wave(): return SKILLS[26]
WAYS = [lambda: sabre(2, 4, 1.08, -31) + sabre(-2, 4, 1.08, 31, flip=True), lambda: lamp('violet', '#FFE9A6'), lambda: flame(0, 0, 1.1), wave, lambda: SHAPES[4], lambda: barrel(), lambda: SHAPES[6], bindle]

# ---------- masteries: a sword's guard, the finer the higher; the codex: a book of its own for each kind and rarity

KINDS = dict(weapon='sabre', armor='robe', accessory='ring', wallet='purse', bell='bell', sword='sword')
def guard(rank, sign):
    at = lambda a, r: (64 + r*math.cos(a), 64 + r*math.sin(a))
    lobes = smooth([at(math.pi*i/24 + math.pi/4, 53 + 4*math.cos(4*math.pi*i/24*2)) for i in range(49)]) + ' Z' if rank < 4 else smooth([at(math.pi*i/36, 53 + 4.5*math.cos(8*math.pi*i/36)) for i in range(73)]) + ' Z'
    gems = ''.join(ball(*map(round, at(math.pi*(i/2 + 0.25), 47)), 5.5, tone('red' if rank == 6 else 'gold', 'round'), 3) for i in range(4)) if rank > 1 else ''
    return solid(lobes, tone(RANKS[rank])) + ball(64, 64, 36, '#22303C', 3) + (f'<circle cx="64" cy="64" r="32" fill="none" stroke="#F2C04E" stroke-width="3"/>\n' if rank > 2 else '') + gems + emblem(sign, 64, 64, 1.16, '#FFF8E6', TONES[RANKS[rank]][2], turn=-42 if sign == 'sword' else 0) + (spark(108, 20, 15, '#FFFFFF') if rank > 5 else '')
def codex(rank, sign):
    return place(64, 64, 1, solid('M-34,-46 L42,-46 L42,50 L-34,50 Z', '#F3E6C4') + line('M38,-38 L38,44', '#B59A6A', 3) + solid('M-44,-52 L32,-52 L32,44 L-44,44 Z', tone(RANKS[rank])) + path('M-44,-52 L-32,-52 L-32,44 L-44,44 Z', TONES[RANKS[rank]][2]) + ball(0, -4, 25, '#FFF8E6', 4) + emblem(sign, 0, -4, 0.98, TONES[RANKS[rank]][2]) +
        path('M32,-52 L32,-36 L16,-52 Z M32,44 L32,28 L16,44 Z', '#F2C04E', stroke=INK, width=3) + solid('M10,44 L20,44 L20,62 L15,57 L10,62 Z', '#D8442F', 3), turn=-5)

def draw():
    def put(name, sign, size=1.04): whole(name, place(64, 64, size, sign), folder='growth')
    for id, sign in enumerate(ranks()): whole(f'Promotion_{id:02}', rank(id, sign), folder='ranks')
    for i, (name, sign) in enumerate(PERKS.items()): whole('perk_' + name, perk(i // 3, sign()), folder='perks')
    for i, (colours, sign) in enumerate(ALTARS): whole(f'altar_{i+1}', altar(colours, sign()), folder='growth')
    for name, sign in RESEARCH.items(): put('research_' + name, sign())
    for i in range(20): put(f'neidan_{i+1}', neidan(i % 4, ('ice', 'jade', 'red', 'gold', 'lilac')[i // 4]))
    for grade in range(8):
        for kind, name in enumerate(('AtkRate', 'HpRate', 'HealRate')): put(f'offering_{name}_{grade}', offering(kind, grade))
        for kind, name in enumerate(('Mountain', 'DarkAltar')): put(f'{name}_{grade}', spirit(kind, grade), 0.98)
        for i, sign in enumerate(KINDS.values()): whole(f'equipment_{i}_{grade}', guard(grade, sign), folder='masteries')
        if grade < 6:
            for kind in ('weapon', 'armor', 'accessory'): whole(f'book_{kind}_{grade}', codex(grade, KINDS[kind]), folder='growth')
    for i, look in enumerate((('red', 'sword'), ('pink', 'heart'), ('leaf', 'leaf'), ('gold', 'coin'))): put(f'alchemy_{i+1}', pill(*look))
    for i, sign in enumerate((roots(), trunk(), canopy())): put(f'originsPanel_{i+1}', sign)
    put('stele', painted('stele', 'steel', 2.3))
    for i, sign in enumerate(WAYS): put(f'tacticsBuild_{i+1}', sign())
    for name, sign, order in (('Skill', 'flame', 5), ('PassiveSkill', 'balance', 7), ('Pet', 'paw', 1)): whole('tactics_' + name, guard(order, sign), folder='masteries')
