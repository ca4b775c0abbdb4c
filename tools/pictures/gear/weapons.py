"""Weapons are drawn once, for the slot and for the hero's hand: what the picture shows is what he holds.

Drawn lying, grip from -74 to -30, blade from -24 to 84. The picture turns them up to the right; the sheet in
`figures/hero/weapons` has no gradients, and long weapons get their whole shaft there.
"""
import os, sys
from .parts import *
sys.path.insert(0, CONTENT + '../tools/figures')
from pack import pack

held = False # whether the sheets are being drawn
def lying(name, out, light_of='', hand=40, size=0.95):
    """`light_of` names the aura of the highest; `hand` moves the grip to the hand."""
    if not held: return thing(name, out, turn=-45, most=0.8, behind=aura(light_of) if light_of else '')
    out = re.sub(r'url\(#(\w+)\)', lambda m: flat[m[1]], out).replace(INK, '#22201E')
    out = f'<g id="weapon"{ROUND}>\n{place(hand, 0, size, out).replace(ROUND, "")}</g>\n'
    out = re.sub(r'(stroke="#22201E" stroke-width=)"([\d.]+)"', lambda m: f'{m[1]}"{float(m[2])*0.85:.3g}"', out)
    if light_of: out += f'<g id="weapon_glow">\n{circle(66, -6, 60, f"url(#aura_{light_of})", 0.6)}</g>\n'
    sheet = f'figures/hero/weapons/{name}'
    picture(sheet, 1, 1, GRADIENTS, out)
    pack(CONTENT + sheet + '.svg')
def long(name, out, light_of=''): lying(name, out, light_of, 106, 0.86)      # two hands find the shaft between 0 and 62
def two_handed(name, out, light_of=''): lying(name, out, light_of, 92, 1)

def grip(material, wrap=None, start=-74, end=-30):
    half = 5.5 if held else 7
    out = solid(f'M{start},{-half} L{end},{-half} L{end},{half} L{start},{half} Z', flat[material]) + path(f'M{start},2 L{end},2 L{end},{half} L{start},{half} Z', dark[material], 0.7)
    if wrap: out += line(' '.join(f'M{x},{1-half} L{x+8},{half-1}' for x in range(start + 5, end - 7, 11)), light[wrap], 3.2)
    return out
def knob(material): return solid('M-82,-10 L-71,-10 L-71,10 L-82,10 C-87,5 -87,-5 -82,-10 Z', of(material), 4)
def hanging(material, s=0.9): return tassel(-80, 6, material, s, 40)
def blade(d, material, low, edge='', low_colour=None):
    """`low` is the ground edge, which is lighter on steel; `edge` a line of light along the back."""
    return solid(d, of(material)) + path(low, low_colour or dark[material], 0.75) + (shine(edge, 4) if edge else '')

def shaft(material, wrap=None):
    end = -204 if held else -66
    thick = 8 if held else 11
    out = line(f'M{end},0 L16,0', INK, thick + 10 + 2*held) + line(f'M{end},0 L16,0', flat[material], thick) + line(f'M{end+2},-2.5 L14,-2.5', light[material], 3)
    if held: out += line(f'M{end},0 L{end+14},0', flat['gold'], thick)
    return out + (line('M-40,0 L-18,0', flat[wrap], 11) + line('M-38,-4 L-34,4 M-30,-4 L-26,4', light[wrap], 2.6) if wrap else '')

def mane(material): # horsehair behind a spear's head
    return solid('M20,6 C10,14 10,26 0,34 C8,36 14,34 18,30 C18,36 16,42 13,46 C28,42 38,26 36,6 Z', flat[material], 4) + line('M28,12 C27,22 24,30 19,38', dark[material], 3.2) + line('M23,12 C21,18 18,24 14,28', light[material], 2.6)

def knives():
    # Common: a knife that grows broader and ends abruptly.
    lying('weapon_1', solid('M-60,4 C-72,14 -70,26 -84,34 L-70,34 L-66,42 C-56,32 -56,16 -50,6 Z', flat['sack'], 4) + grip('sack', 'cream') +
        blade('M-24,-14 C10,-20 44,-26 74,-34 L82,-12 L74,-6 L84,2 L80,24 L44,27 L38,18 L32,27 C12,25 -6,20 -24,13 Z', 'rust', 'M-24,6 C14,18 50,18 82,12 L80,24 L44,27 L38,18 L32,27 C12,25 -6,20 -24,13 Z', 'M-14,-9 C10,-14 30,-17 50,-21', '#F0DAC4') + circle(62, -14, 6, INK) + line('M8,0 L20,4 M26,-8 L34,-4', dark['rust'], 4))
    lying('weapon_2', cord('M-76,2 C-86,8 -84,14 -76,16', flat['sack'], 4) + solid('M-82,14 L-66,14 L-66,30 L-82,30 Z', '#E2452F', 4) + grip('sack', 'cream') + line('M-68,-6 L-68,6 M-58,-6 L-58,6 M-48,-6 L-48,6 M-38,-6 L-38,6', dark['sack'], 3) +
        blade('M-24,-11 C16,-13 48,-20 80,-44 C94,-10 66,26 24,24 C4,23 -10,17 -24,12 Z', 'iron', 'M-24,5 C20,17 68,6 84,-34 C92,-8 66,26 24,24 C4,23 -10,17 -24,12 Z', 'M-12,-5 C18,-7 42,-13 62,-25', '#F4FAFC') + solid('M-32,-14 L-20,-14 L-20,14 L-32,14 Z', of('wood'), 4))
    lying('weapon_3', grip('bark') + solid('M-84,-11 L-70,-9 L-70,9 L-84,13 Z', of('wood'), 4) + line('M-64,-2 L-40,-2', light['bark'], 3) +
        blade('M-24,-12 L44,-18 C58,-22 72,-12 80,6 C84,18 80,30 70,36 C70,22 62,14 48,16 C26,20 0,18 -24,13 Z', 'iron', 'M-24,6 C8,12 40,8 52,8 C68,8 76,20 74,32 L70,36 C70,22 62,14 48,16 C26,20 0,18 -24,13 Z', 'M-14,-7 L42,-12', '#F4FAFC') + solid('M-34,-12 L-22,-12 L-22,12 L-34,12 Z', flat['iron'], 4) + leaf(-76, -8, 0.8, -20) + leaf(-80, -4, 0.7, -80, 'moss'))
    lying('weapon_4', feather(-78, 4, 0.9, 150, 'cream', 'red') + solid('M-82,-14 C-74,-8 -60,-10 -50,-8 L-28,-8 L-28,9 L-54,8 C-66,9 -76,10 -84,4 C-88,-2 -88,-10 -82,-14 Z', of('bone'), 5) + line('M-72,0 L-60,2 M-54,-2 L-44,-1', dark['bone'], 3) +
        blade('M-24,-11 L-12,-12 L-6,-19 L0,-13 L7,-20 L13,-14 L20,-21 L26,-15 L33,-21 L40,-16 C58,-16 72,-8 84,8 C60,24 10,24 -24,13 Z', 'steel', 'M-24,5 C14,15 54,14 80,4 L84,8 C60,24 10,24 -24,13 Z', 'M-12,-5 L36,-9', '#8FA2B2') + solid('M-33,-13 L-22,-13 L-22,13 L-33,13 Z', flat['leather'], 4))

    # Uncommon: the straight short sword with its red tassel.
def swords():
    def straight(half, material, ridge=True):
        whole, lower = mirrored(half, 'y')
        return solid(whole, of(material)) + path(lower, dark[material], 0.7)
    lying('weapon_5', hanging('red') + grip('leather', 'yellow') + knob('copper') + straight('M-24,-12 L58,-11 L84,0', 'steel') + shine('M-14,-7 L52,-7', 3.5) + place(-25, 0, 1, ring(0, 0, 15, flat['copper'], 9, 3) + solid('M-6,-6 L6,-6 L6,6 L-6,6 Z', flat['copper'], 3)))
    lying('weapon_6', streamers(-78, 4, 'teal', 1.15, 50) + grip('teal', 'white') + knob('silver') + straight('M-24,-8 C10,-13 50,-13 86,0', 'steel') + shine('M-12,-5 C12,-8 36,-8 56,-6', 3.2) + wing(-27, -4, 0.85, -50) + wing(-27, 4, 0.85, 230, flip=True) + circle(-25, 0, 7, INK) + circle(-25, 0, 4.5, flat['teal']))
    lying('weapon_7', solid('M-78,2 L-94,34 L-80,32 L-72,46 L-62,10 Z', flat['navy'], 4) + line('M-80,14 L-74,30', '#FFFFFF', 4) + grip('navy', 'yellow') + knob('iron') + straight('M-24,-16 L44,-18 L66,-14 L82,0', 'steel') + line('M-16,0 L50,0', flat['navy'], 5) + shine('M-14,-10 L44,-12', 3.5) + solid('M-35,-24 L-21,-24 L-21,24 L-35,24 Z', of('iron'), 4) + line('M-28,-17 L-28,17', light['iron'], 3))
    lying('weapon_8', hanging('red') + grip('red', 'sack') + knob('iron') + straight('M-24,-10 L70,-10 L82,0', 'iron') + shine('M-14,-5 L64,-5', 3.5) + cord('M-26,-4 C-26,-28 -8,-30 18,-26', flat['iron'], 8, 4) + solid('M-36,-13 L-20,-13 L-20,13 L-36,13 Z', flat['gold'], 4) + line('M30,-9 L30,9 M44,-9 L44,9', INK, 3.5))

def sabres():
    # Rare: curved steel and a guard of jade.
    disc = lambda material='jade', half=20: solid(f'M-33,{-half} C-22,{-half+2} -19,-8 -19,0 C-19,8 -22,{half-2} -33,{half} C-28,8 -28,-8 -33,{-half} Z', of(material), 4)
    curve = 'M-24,-10 C12,-12 44,-18 72,-38 C82,-32 86,-24 88,-16 C60,18 14,22 -24,12 Z'
    low = 'M-24,4 C14,12 58,6 87,-20 L88,-16 C60,18 14,22 -24,12 Z'
    lying('weapon_9', hanging('yellow') + grip('red') + knob('silver') + blade(curve, 'steel', low, '', '#A9BCC8') + line('M-12,-4 C16,-5 42,-11 66,-25', dark['steel'], 4) + disc())
    lying('weapon_10', studs([(-86, 8), (-88, 19), (-82, 29), (-71, 31), (-63, 24), (-64, 13)], flat['wood'], 5.5) + grip('orange', 'white') + knob('wood') +
        blade('M-24,-9 C6,-10 34,-14 52,-36 C60,-30 66,-32 72,-42 C90,-26 92,0 76,14 C50,28 8,22 -24,12 Z', 'steel', 'M-24,4 C20,14 70,10 84,-22 C90,-6 86,6 76,14 C50,28 8,22 -24,12 Z', 'M-12,-4 C10,-5 30,-9 44,-20', '#A9BCC8') + disc())
    lying('weapon_11', cord('M-76,2 C-86,6 -80,14 -88,20', flat['red'], 5) + grip('red', 'white', -80) + blade('M-24,-9 C20,-10 56,-19 88,-40 C86,-12 42,17 -24,11 Z', 'steel', 'M-24,4 C30,8 70,-8 88,-40 C86,-12 42,17 -24,11 Z', '', '#A9BCC8') + line('M4,-4 C30,-6 50,-12 68,-21', '#D84C38', 4.5) +
        solid('M-34,-26 C-22,-24 -20,-12 -22,0 C-20,12 -24,20 -14,27 C-32,28 -36,14 -32,0 C-30,-8 -30,-16 -34,-26 Z', of('jade'), 4))
    lying('weapon_12', hanging('yellow', 0.8) + tassel(-74, 10, 'jade', 0.8, 20) + grip('ink', 'yellow') + solid('M-86,-12 C-74,-14 -70,-6 -70,0 C-70,6 -74,14 -86,12 C-80,6 -80,-6 -86,-12 Z', of('gold'), 4) +
        blade('M-24,-12 L46,-18 L56,-30 C72,-30 84,-22 90,-8 C62,22 12,24 -24,13 Z', 'steel', 'M-24,5 C16,14 62,10 89,-12 L90,-8 C62,22 12,24 -24,13 Z', '', '#A9BCC8') + line('M-12,-6 L50,-11 M-8,1 C18,3 40,1 58,-5', dark['steel'], 3.6) + disc('jade', 24) + circle(-25, 0, 4.5, flat['gold']))

def spears():
    # Elite: a red shaft, horsehair, and the head in front of it.
    collar = solid('M10,-11 L28,-11 L28,11 L10,11 Z', of('gold'), 4)
    def head(half, material='steel'):
        whole, lower = mirrored(half, 'y')
        return solid(whole, of(material)) + path(lower, dark[material], 0.8)
    long('weapon_13', shaft('red', 'leather') + mane('fur') + head('M26,-7 C36,-22 50,-20 90,0') + shine('M36,-9 C44,-13 54,-11 66,-7', 3.5) + collar)
    long('weapon_14', solid('M-10,4 L-16,44 L0,36 L10,48 L8,4 Z', flat['blue'], 4) + line('M-5,12 L-7,32', '#FFFFFF', 3.5) + shaft('red') + head('M26,-7 L38,-7 C40,-22 52,-30 66,-32 C58,-24 54,-16 54,-9 L92,0') + shine('M38,-4 L70,-4', 3.2) + collar)
    long('weapon_15', shaft('violet') + feather(22, 6, 0.95, 150, 'white', 'violet') + feather(22, 6, 0.9, -160, 'white', 'violet') + solid('M26,-8 C36,-18 44,-14 50,-9 C58,-4 62,-14 72,-14 C80,-14 86,-8 94,-12 C90,2 80,6 72,4 C62,2 62,12 50,12 C42,12 36,10 26,9 Z', of('steel')) +
        path('M26,2 C40,6 46,4 52,0 C60,-6 70,2 78,-2 C84,-4 88,-8 94,-12 C90,2 80,6 72,4 C62,2 62,12 50,12 C42,12 36,10 26,9 Z', dark['steel'], 0.75) + collar)
    long('weapon_16', shaft('red', 'ink') + mane('red') + solid('M34,-4 L40,-14 C34,-22 30,-32 32,-44 C42,-30 58,-26 74,-32 C72,-18 62,-8 50,-4 Z', of('gold')) + head('M26,-8 L44,-8 C52,-17 64,-14 94,0') + shine('M34,-4 L46,-4 C54,-9 62,-8 70,-5', 3.2) + collar + circle(19, 0, 4, '#D84C38'))

def great_sabres():
    # Hero: a grip for two hands and twice the steel.
    end = -110 if held else -70
    hilt = lambda colour, wrap: solid(f'M{end},-8 L-26,-8 L-26,8 L{end},8 Z', flat[colour]) + line(' '.join(f'M{x},-6 L{x+8},6' for x in range(end + 5, -34, 10)), light[wrap], 3.4) + ring(end - 8, 0, 8, flat['gold'], 6, 3)
    guard = solid('M-30,-24 C-16,-24 -10,-12 -10,0 C-10,12 -16,24 -30,24 C-24,10 -24,-10 -30,-24 Z', of('gold'), 4)
    big = 'M-14,-17 C22,-22 50,-28 74,-52 C90,-40 98,-22 96,-4 C68,32 20,32 -14,18 Z'
    low = 'M-14,7 C26,18 70,12 96,-14 L96,-4 C68,32 20,32 -14,18 Z'
    two_handed('weapon_17', tassel(end - 10, 8, 'orange', 0.85, 40) + hilt('ink', 'orange') + studs([(2, -27), (18, -30), (34, -36), (50, -45)], flat['gold'], 6) + blade(big, 'steel', low, '', '#A9BCC8') + line('M-2,-6 C28,-10 54,-17 74,-30', dark['steel'], 4) + line('M22,2 L30,10 M36,-2 L44,6', '#F0883A', 5) + guard)
    two_handed('weapon_18', streamers(end - 10, 8, 'violet', 0.95, 45) + hilt('violet', 'ink') + solid('M-14,-11 L10,-14 L14,-26 L26,-17 L36,-32 L46,-22 L62,-40 L66,-30 L92,-46 C94,-16 66,16 20,16 C6,16 -4,14 -14,12 Z', of('ink')) + path('M-14,5 C30,12 74,-6 92,-44 C94,-16 66,16 20,16 C6,16 -4,14 -14,12 Z', flat['violet']) + line('M-4,9 C30,16 66,2 82,-20', '#F1E4FF', 3.5) + guard)
    two_handed('weapon_19', hilt('wood', 'green') + leaf(end - 8, 8, 0.9, 170) + leaf(end - 12, 4, 0.8, 215, 'moss') + blade(big, 'steel', low, '', '#A8CDB0') + cord('M-8,2 C6,-14 18,14 34,-4 C46,-18 54,2 70,-16', flat['moss'], 4, 2) + leaf(16, 0, 0.55, 20) + leaf(38, -6, 0.6, 160) + leaf(60, -10, 0.55, 10) + guard.replace('gold', 'wood'))
    two_handed('weapon_20', tassel(end - 10, 8, 'white', 0.9, 40, 'silver') + hilt('blue', 'white') + blade('M-14,-13 C20,-16 48,-20 66,-42 C70,-32 78,-32 86,-38 C92,-26 98,-12 94,0 C66,28 18,26 -14,14 Z', 'ice', 'M-14,5 C24,14 70,12 95,-10 L94,0 C66,28 18,26 -14,14 Z') + line('M0,1 C6,-9 18,-7 16,1 C24,-9 38,-7 36,0 C44,-10 58,-10 56,-2', flat['blue'], 4) + shine('M-4,-8 C20,-10 40,-14 54,-22', 4) + guard.replace('gold', 'silver'))

def glaives():
    # Epic: the crescent on a long shaft, in gold from here on.
    collar = solid('M-6,-13 C6,-20 18,-18 28,-12 L19,-3 L30,6 C18,18 4,18 -6,13 Z', of('gold'), 4) + circle(6, -6, 3, INK)
    tail = lambda material: place(-20, 0, 1, mane(material))
    moon = 'M22,-11 L34,-13 L34,-36 L47,-20 C64,-26 76,-38 82,-60 C102,-26 92,14 58,26 C42,28 30,20 22,12 Z'
    low = 'M22,7 C50,14 88,0 86,-48 C98,-18 86,16 58,26 C42,28 30,20 22,12 Z'
    long('weapon_21', shaft('navy') + tail('blue') + blade(moon, 'steel', low, '', '#A9C4E4') + line('M30,-2 C50,-4 66,-12 76,-28', flat['blue'], 4.5) + collar + gem(50, 4, 5, '#5FB6FF', 2.5) + spark(88, -22, 13))
    long('weapon_22', shaft('pink') + tail('pink') + blade('M22,-10 C26,-30 40,-36 50,-32 C52,-48 68,-58 84,-56 C88,-40 82,-30 74,-24 C88,-20 92,-4 86,6 C72,20 42,24 22,12 Z', 'steel', 'M22,6 C44,14 76,6 84,-18 C91,-12 90,0 86,6 C72,20 42,24 22,12 Z', 'M36,-18 C40,-26 46,-27 52,-24 M62,-38 C66,-46 72,-48 76,-48', '#F7A8C8') + collar + flower(24, 0, 0.95) + spark(78, 0, 12))
    long('weapon_23', shaft('red', 'yellow') + tail('red') + blade('M22,-12 L32,-14 C30,-26 36,-36 46,-42 C44,-34 48,-28 54,-27 C54,-42 64,-56 82,-64 C78,-52 82,-46 86,-40 C102,-12 86,18 56,27 C40,28 30,21 22,13 Z', 'gold', 'M22,7 C52,14 86,0 86,-40 C100,-12 86,18 56,27 C40,28 30,21 22,13 Z', 'M34,-8 C50,-10 64,-20 70,-36', '#FFF6D0') + collar + gem(46, 6, 6, '#E2452F', 2.5) + spark(88, -24, 14))
    long('weapon_24', shaft('teal') + tail('peach') + blade('M22,-10 C34,-14 36,-24 32,-38 C44,-36 52,-30 54,-22 C66,-28 72,-42 66,-60 C90,-48 100,-14 82,6 C84,14 82,22 76,30 C70,22 62,20 54,22 C40,24 30,20 22,12 Z', 'jade', 'M22,6 C52,12 86,2 84,-40 C96,-20 94,-6 82,6 C84,14 82,22 76,30 C70,22 62,20 54,22 C40,24 30,20 22,12 Z', 'M32,-4 C48,-6 62,-16 70,-32', '#EFFFF6') + collar + cloud(34, 8, 0.62) + spark(90, -14, 13))

def sacred():
    # Legend and Myth: the owner's whole nature is in the blade.
    tail = lambda colour, lit: solid('M-78,2 C-92,8 -92,22 -84,34 C-80,26 -74,28 -70,34 C-66,20 -68,8 -74,2 Z', colour, 4) + line('M-80,10 C-84,16 -84,22 -82,28', lit, 3)
    hilt = lambda colour, lit, end: end + solid('M-74,-7 L-30,-7 L-30,7 L-74,7 Z', colour) + line('M-68,-6 L-60,6 M-58,-6 L-50,6 M-48,-6 L-40,6 M-38,-6 L-32,4', lit, 3)

    # The Fox Queen's: the blade is a tail, its tip white; the guard has ears.
    lying('weapon_25', hilt('#8E2F2A', '#FFC77A', tail('#D8442F', '#FF9A7A') + knob('gold')) + solid('M-24,-10 C2,-20 34,-30 82,-8 C60,-4 66,8 44,12 C22,18 -4,14 -24,10 Z', of('orange')) +
        path('M40,-21 C54,-20 68,-15 82,-8 C60,-4 66,8 44,12 C52,4 40,-4 52,-8 C42,-10 48,-16 40,-21 Z', '#FFF6E4') + path('M-24,1 C0,6 24,8 46,4 C50,6 48,10 44,12 C22,18 -4,14 -24,10 Z', '#B8481C', 0.75) + shine('M-14,-8 C6,-15 24,-18 38,-16') +
        solid('M-34,-12 L-42,-32 L-22,-18 L-16,-12 L-16,12 L-22,18 L-42,32 L-34,12 Z', of('gold'), 4) + circle(-25, 0, 6, '#E2452F') + circle(-27, -2, 2, '#FFFFFF'), 'fox')

    # The Dragon King's: a broad blue blade like a wave, spines along its back.
    lying('weapon_26', hilt('#1D3E66', '#8FD0F0', tail('#2E7FC0', '#A8E0FF') + knob('gold')) + solid('M-24,-12 L-6,-14 L0,-26 L10,-16 L20,-30 L30,-19 L42,-32 L50,-20 C64,-20 76,-16 84,-26 C86,-4 66,12 40,14 C16,18 -6,14 -24,12 Z', of('blue')) +
        path('M-24,2 C10,10 50,8 84,-24 C86,-4 66,12 40,14 C16,18 -6,14 -24,12 Z', '#1C5AA0', 0.85) + line('M-12,-2 C-11,7 -1,7 0,-2 C1,7 11,7 12,-2 C13,7 23,7 24,-2 C25,7 35,7 36,-3 C37,5 47,4 48,-6', '#D9F6FF', 3) + shine('M-16,-9 L4,-11 M24,-14 L46,-15', 3.5) +
        solid('M-16,-14 C-14,-26 -26,-34 -38,-30 C-32,-24 -36,-16 -36,-10 L-36,10 C-36,16 -32,24 -38,30 C-26,34 -14,26 -16,14 Z', of('gold'), 4) + gem(-26, 0, 7, '#2FE0CF', 0), 'wave')

    # The Moon Lady's: a crescent, pale as its light.
    lying('weapon_27', hilt('#4A4384', '#D9D2FF', tail('#8F7BE0', '#D9CFFF') + knob('silver')) + solid('M-24,-8 C-2,-10 20,-14 34,-26 C44,-34 50,-44 50,-50 C72,-34 84,-8 68,14 C54,32 22,28 -24,10 Z', of('moon')) +
        path('M-24,2 C20,14 56,10 66,-28 C82,-8 78,4 68,14 C54,32 22,28 -24,10 Z', '#9CA9E6', 0.8) + shine('M-12,-4 C12,-6 34,-14 46,-28', 4) + circle(44, 2, 4, '#FFFFFF') + circle(28, 8, 2.6, '#FFFFFF') + circle(56, -10, 2.6, '#FFFFFF') +
        solid('M-20,-22 C-34,-20 -40,-10 -40,0 C-40,10 -34,20 -20,22 C-26,14 -28,8 -28,0 C-28,-8 -26,-14 -20,-22 Z', of('silver'), 4) + gem(-22, 0, 7, '#FFE9A6'), 'moon')

    # The Thunder God's: lightning that somebody has caught.
    lying('weapon_28', hilt('#3B2A6E', '#FFE25A', tail('#FFC93A', '#FFF2B0') + knob('gold')) + solid('M-24,-12 L14,-24 L10,-10 L50,-26 L44,-12 L86,-18 L52,6 L56,-4 L18,16 L22,4 L-24,14 Z', of('yellow')) +
        path('M-24,2 L16,-6 L14,2 L50,-12 L48,-4 L86,-18 L52,6 L56,-4 L18,16 L22,4 L-24,14 Z', '#F0A21E', 0.85) + shine('M-14,-9 L4,-15 M20,-10 L40,-18', 3.5) +
        solid('M-16,-24 L-38,-20 L-30,-8 L-40,0 L-30,8 L-38,20 L-16,24 L-22,0 Z', '#6B4FD0', 4) + line('M-32,-16 L-22,-18', '#C9B6FF', 3) + circle(-26, 0, 5.5, '#FFF6C8'), 'bolt')

    # Heaven's: white and gold, with wings for a guard and a halo.
    lying('weapon_29', hilt('#C9A45A', '#FFF6DC', ring(-84, 0, 9, flat['gold'], 6, 3.5)) + solid('M-24,-12 L56,-16 L84,0 L56,16 L-24,12 Z', of('white')) + path('M-24,0 L84,0 L56,16 L-24,12 Z', '#B9CDE8', 0.9) + path('M-18,-4 L46,-4 L54,0 L46,4 L-18,4 Z', GOLD) + shine('M-14,-8 L54,-11', 3.5) +
        solid('M-30,-8 C-22,-16 -26,-26 -14,-42 C-10,-34 -6,-32 -4,-26 C-2,-22 -6,-20 -6,-16 C-8,-12 -14,-12 -16,-8 L-16,8 C-14,12 -8,12 -6,16 C-6,20 -2,22 -4,26 C-6,32 -10,34 -14,42 C-26,26 -22,16 -30,8 Z', '#FFFFFF', 4) +
        line('M-14,-32 C-16,-24 -18,-18 -20,-12 M-14,32 C-16,24 -18,18 -20,12', '#B9CDE8', 3) + gem(-23, 0, 7, '#4FC8F0', 0), 'heaven')

    # The Nameless: nearly black, wrapped in plain cloth; only its signs shine.
    blank = 'M-24,-12 L40,-22 L86,-20 L66,4 L52,2 L46,12 L-24,12 Z'
    lying('weapon_30', solid('M-34,4 C-50,16 -58,14 -70,28 C-60,28 -56,32 -50,38 C-48,26 -36,22 -28,10 Z', '#D8CBB0', 4) + hilt('#D8CBB0', '#8C7A58', knob('ink')) + path(blank, '#35E8C8', 0.5, stroke='#6FF5E4', width=17) + solid(blank, of('night')) + path('M-24,4 L66,-4 L72,-4 L66,4 L52,2 L46,12 L-24,12 Z', '#0E151D') +
        line('M-10,-2 L-2,-8 L4,0 M14,-10 L14,2 M10,-4 L20,-5 M30,-12 L40,-4 M40,-13 L31,-4 M50,-14 L60,-14 L54,-6', '#35E8C8', 4) + line('M-16,-9 L38,-17 L70,-17', '#8FA2B4', 3) + solid('M-32,-16 L-18,-18 L-18,18 L-32,16 Z', '#56657A', 4) + line('M-29,-12 L-21,-13', '#A9BBCC', 3), 'void')

def both(*families):
    """First the pictures, then the sheets."""
    global held
    os.makedirs(CONTENT + 'figures/hero/weapons', exist_ok=True)
    for held in (False, True):
        for family in families: family()
    held = False

def draw(): both(knives, swords, sabres, spears, great_sabres, glaives, sacred)
