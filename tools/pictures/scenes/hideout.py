"""The hideout: a sky over far mountains, the clouds that drift through it, the islands and the buildings that stand on them."""
from shapes import *

INK = '#22201E'
WOOD, WOOD_SHADE, STONE, STONE_SHADE, PAPER, PAPER_SHADE = '#A8744C', '#7A5038', '#BDB9A8', '#918D80', '#F3E9D2', '#CDBB96'

def solid(d, fill, width=5):
    return path(d, fill, stroke=INK, width=width)
def box(left, top, right, foot, fill, shade=None, width=5):
    """A wall with its shaded side."""
    d = lambda l: f'M{n(l)},{top} L{right},{top} L{right},{foot} L{n(l)},{foot} Z'
    return path(d(left), fill) + (path(d(left + (right-left)*0.64), shade) if shade else '') + line(d(left), INK, width)
def window(x, y, w, h):
    return solid(f'M{x-w},{y-h} L{x+w},{y-h} L{x+w},{y+h} L{x-w},{y+h} Z', '#FFDC8C', 4) + line(f'M{x},{y-h} L{x},{y+h} M{x-w},{y} L{x+w},{y}', INK, 3)
def flame(x, y, s):
    return place(x, y, s, path('M0,-70 C8,-44 34,-34 32,-6 C30,12 14,20 0,20 C-16,20 -32,10 -32,-8 C-32,-24 -18,-28 -18,-46 C-10,-40 -8,-32 -8,-26 C0,-38 4,-52 0,-70 Z', '#F07A2E', stroke=INK, width=5) +
                 path('M2,-34 C6,-18 18,-14 16,0 C14,12 6,16 0,16 C-8,16 -16,10 -14,-2 C-12,-10 -4,-14 2,-34 Z', '#FFE27A'))
def anvil(x, y, s):
    return place(x, y, s, solid('M-40,-40 L34,-40 C34,-26 20,-22 12,-20 L12,-10 L24,0 L-24,0 L-12,-10 L-12,-20 C-28,-22 -38,-30 -40,-40 Z', '#6C7C90') + line('M-30,-35 L20,-35', '#C9D5E0', 4))

def main_hall():
    steps = box(-150, -16, 150, 0, STONE, STONE_SHADE) + box(-136, -32, 136, -16, STONE, STONE_SHADE)
    lower = box(-112, -112, 112, -32, PAPER, PAPER_SHADE) + ''.join(solid(f'M{x-7},-32 L{x-7},-112 L{x+7},-112 L{x+7},-32 Z', '#C8503A', 4) for x in (-104, -46, 46, 104))
    lower += solid('M-24,-32 L-24,-86 L24,-86 L24,-32 Z', '#7A3430', 4) + line('M0,-32 L0,-86', INK, 3) + window(-75, -70, 15, 14) + window(75, -70, 15, 14)
    upper = box(-66, -206, 66, -156, PAPER, PAPER_SHADE) + window(-34, -180, 14, 12) + window(34, -180, 14, 12) + solid('M-14,-202 L14,-202 L14,-162 L-14,-162 Z', '#2E8B74', 4) + circle(0, -182, 8, '#FFE9A6')
    jade = ('#3FA288', '#25705F', '#A6E6CC')
    return steps + lower + roof(310, -108, 54, *jade, lift=18, ink=INK) + upper + roof(210, -202, 46, *jade, lift=16, ink=INK) + solid('M-58,-256 C-20,-250 20,-250 58,-256 L50,-242 L-50,-242 Z', '#57BCA0', 4) + solid('M0,-276 A9,9 0 1 1 -0.1,-276 Z', '#F2C04E', 4)

def smithy():
    out = box(54, -236, 100, -60, STONE, STONE_SHADE) + solid('M46,-246 L108,-246 L108,-230 L46,-230 Z', STONE_SHADE) + path('M66,-250 C50,-270 74,-280 66,-296 C90,-290 98,-270 88,-250 Z', '#D8D8D4', 0.8)
    out += box(-120, -110, 124, 0, '#5A4038') + solid('M20,0 L20,-60 C20,-92 100,-92 100,-60 L100,0 Z', STONE) + solid('M36,0 L36,-50 C36,-72 84,-72 84,-50 L84,0 Z', '#3A2420', 4) + flame(60, -16, 0.6)
    out += ''.join(solid(f'M{x-8},0 L{x-8},-112 L{x+8},-112 L{x+8},0 Z', WOOD, 4) for x in (-116, 120)) + anvil(-44, -2, 0.85) + line('M-96,-20 L-84,-92 M-80,-24 L-76,-90', '#C9D5E0', 6)
    return out + roof(300, -104, 66, '#A8603F', '#7A4030', '#E6A87C', lift=16, ink=INK)

def mine():
    out = solid('M-148,0 C-150,-60 -126,-96 -96,-120 C-86,-170 -34,-206 10,-200 C60,-204 92,-166 100,-130 C136,-100 150,-50 148,0 Z', '#9A9488') + path('M30,-200 C60,-204 92,-166 100,-130 C136,-100 150,-50 148,0 L70,0 C90,-60 70,-120 30,-200 Z', '#736D66') + line('M-124,-66 C-112,-92 -96,-104 -84,-112 M-66,-160 C-48,-182 -24,-192 -4,-192', '#D6D0C2', 5)
    out += solid('M-56,0 L-56,-84 L56,-84 L56,0 Z', '#2B2430') + solid('M-72,0 L-66,-98 L-50,-98 L-52,0 Z M72,0 L66,-98 L50,-98 L52,0 Z M-80,-112 L80,-112 L80,-92 L-80,-92 Z', WOOD) + line('M-66,-106 L20,-106', '#D2A074', 4)
    gem = lambda x, y, s, fill, light: place(x, y, s, solid('M-14,0 L-18,-26 L0,-50 L18,-26 L14,0 Z', fill, 5/s) + path('M-12,-2 L-15,-25 L0,-46 L-2,-2 Z', light))
    out += gem(-110, -4, 1.1, '#8F6BE0', '#CDB8FF') + gem(-128, 0, 0.7, '#5FC8F5', '#C8F2FF') + gem(112, -4, 0.9, '#5FC8F5', '#C8F2FF')
    out += gem(-16, -44, 0.6, '#F2A0C0', '#FFD9E6') + gem(14, -42, 0.7, '#8F6BE0', '#CDB8FF') + solid('M-46,-50 L46,-50 L36,-14 L-36,-14 Z', '#8A5A3C') + line('M-42,-42 L42,-42', '#C48E62', 4) + solid('M-22,-18 A11,11 0 1 1 -22.1,-18 Z M22,-18 A11,11 0 1 1 21.9,-18 Z', '#56657A', 4)
    return out

def spring():
    out = line('M-96,-30 L-90,-196 M96,-30 L90,-196', INK, 24) + line('M-96,-30 L-90,-196 M96,-30 L90,-196', '#C8503A', 14) + solid('M-92,-150 L92,-150 L92,-136 L-92,-136 Z', '#C8503A') + solid('M-132,-212 C-80,-196 80,-196 132,-212 L126,-186 C80,-176 -80,-176 -126,-186 Z', '#D8604A')
    out += circle(0, -92, 66, 'url(#soul)')
    soul = lambda x, y, s: place(x, y, s, path('M0,-40 C4,-24 24,-16 22,4 C20,18 10,24 0,24 C-12,24 -22,16 -22,4 C-22,-8 -8,-12 -6,-24 C-4,-30 0,-34 0,-40 Z', '#DDFBF4', stroke='#3F8E98', width=5) + line('M-9,2 L-5,2 M5,2 L9,2', '#2C5F74', 5))
    out += soul(-2, -100, 1.0) + soul(-56, -72, 0.6) + soul(54, -84, 0.7)
    out += solid('M-140,-36 C-140,-62 140,-62 140,-36 L126,-6 C90,4 -90,4 -126,-6 Z', STONE) + path('M40,2 C80,2 110,-2 126,-6 L140,-36 C130,-26 90,-20 40,-18 Z', STONE_SHADE) + solid('M-118,-38 C-110,-54 110,-54 118,-38 C100,-24 -100,-24 -118,-38 Z', '#6FD8D0', 4) + line('M-74,-40 C-50,-46 -20,-46 0,-42 M30,-36 C50,-38 70,-38 84,-40', '#E4FFFA', 4)
    return out

def quarry():
    block = lambda x, y, w, h: box(x, y-h, x+w, y, '#D9D2C0', '#ADA694') + line(f'M{x+8},{y-h+7} L{x+w*0.5},{y-h+7}', '#FFF8E8', 4)
    out = line('M-30,0 L-6,-230 M34,0 L8,-230', INK, 19) + line('M-30,0 L-6,-230 M34,0 L8,-230', WOOD, 10) + line('M-112,-170 L128,-238', INK, 20) + line('M-112,-170 L128,-238', WOOD, 11) + line('M118,-232 L118,-170', INK, 5) + solid('M-126,-182 L-100,-190 L-92,-156 L-118,-148 Z', '#56657A')
    out += block(84, -116, 66, 50) + line('M86,-166 L118,-186 L148,-166', INK, 4)
    out += block(-142, 0, 80, 44) + block(-58, 0, 92, 48) + block(40, 0, 84, 42) + block(-116, -44, 76, 42) + block(-34, -48, 66, 40)
    return out + line('M-84,-88 L-84,-112 M-72,-88 L-70,-116', '#C63D2C', 5) + path('M-84,-116 C-94,-130 -76,-138 -86,-152 M-70,-120 C-60,-132 -76,-142 -66,-156', 'none', stroke='#F3E9D2', width=4)

def beacon():
    out = solid('M-78,0 L-56,-172 L56,-172 L78,0 Z', STONE) + path('M20,0 L14,-172 L56,-172 L78,0 Z', STONE_SHADE) + line('M-66,-44 L-18,-44 M-6,-80 L40,-80 M-58,-112 L-24,-112 M6,-28 L56,-28 M-6,-140 L34,-140', '#7C786C', 4)
    out += line('M-78,0 L-56,-172 L56,-172 L78,0 Z', INK, 5) + solid('M-20,0 L-20,-36 C-20,-56 20,-56 20,-36 L20,0 Z', WOOD_SHADE, 4) + window(0, -104, 10, 14)
    out += solid('M-76,-190 L76,-190 L64,-168 L-64,-168 Z', WOOD) + solid('M-78,-212 L-62,-212 L-62,-190 L-78,-190 Z M62,-212 L78,-212 L78,-190 L62,-190 Z M-34,-212 L-18,-212 L-18,-190 L-34,-190 Z M18,-212 L34,-212 L34,-190 L18,-190 Z', STONE)
    return circle(0, -236, 80, 'url(#fire)') + flame(0, -226, 0.95) + out

def research():
    out = box(-128, -14, 128, 0, STONE, STONE_SHADE) + box(-104, -108, 104, -14, '#E9E4DA', '#BDB9C4') + solid('M0,-98 A36,36 0 1 1 -0.1,-98 Z', '#FFDC8C', 5) + line('M-36,-62 L36,-62 M0,-98 L0,-26 M-25,-87 L25,-37 M25,-87 L-25,-37', INK, 3) + window(-74, -60, 14, 20) + window(74, -60, 14, 20)
    out += roof(272, -104, 60, '#5B78B8', '#3C5590', '#B4C8F0', lift=17, ink=INK)
    rings = lambda colour, w: (f'<ellipse cx="0" cy="0" rx="44" ry="44" fill="none" stroke="{colour}" stroke-width="{w}"/>\n<ellipse cx="0" cy="0" rx="44" ry="15" fill="none" stroke="{colour}" stroke-width="{w}"/>\n'
                               f'<ellipse transform="rotate(62)" cx="0" cy="0" rx="44" ry="15" fill="none" stroke="{colour}" stroke-width="{w}"/>\n')
    return out + solid('M-24,-164 L24,-164 L14,-186 L-14,-186 Z', '#E2AE45') + place(0, -222, 1, rings(INK, 13) + rings('#F2C04E', 6) + circle(0, 0, 11, '#5FC8F5'))

def coming_soon():
    poles = 'M-110,0 L-104,-196 M0,0 L0,-214 M110,0 L104,-196 M-122,-60 L122,-66 M-118,-132 L118,-126'
    out = line(poles, INK, 17) + line(poles, '#CFA76A', 9) + line('M-108,-64 L-4,-128 M108,-68 L4,-126', INK, 13) + line('M-108,-64 L-4,-128 M108,-68 L4,-126', '#B08A52', 6)
    out += solid('M-96,-138 C-40,-122 40,-120 96,-134 C100,-92 88,-70 98,-30 C60,-18 40,-34 6,-22 C-30,-14 -58,-34 -96,-22 C-88,-64 -102,-96 -96,-138 Z', PAPER) + path('M40,-126 C60,-127 80,-130 96,-134 C100,-92 88,-70 98,-30 C84,-25 72,-26 60,-27 C50,-60 60,-90 40,-126 Z', PAPER_SHADE)
    out += path('M-28,-100 C-26,-120 30,-118 26,-90 C24,-74 2,-76 2,-56 M2,-40 L2,-38', 'none', stroke='#A89468', width=12)
    return out + solid('M-140,0 L-134,-24 L-92,-24 L-86,0 Z', WOOD) + solid('M70,0 L70,-20 L136,-20 L136,0 Z M84,-20 L84,-38 L126,-38 L126,-20 Z', '#D9D2C0', 4)

def island():
    """Its lawn is 36 deep; a building's foot stands at 48."""
    out = path('M14,40 C34,66 50,92 78,104 C92,132 122,128 140,156 C156,176 178,176 190,150 C206,128 238,134 252,106 C284,92 300,66 318,40 Z', '#9A7B62', stroke=INK, width=4) + path('M166,68 C210,68 270,62 300,52 C284,80 268,94 250,104 C238,130 206,126 190,148 C180,170 164,172 152,160 C166,130 160,100 166,68 Z', '#7A5E4C')
    out += line('M70,84 C84,92 96,92 108,88 M120,112 C132,118 140,116 146,110', '#B79A80', 4) + path('M10,36 C16,16 90,8 166,8 C246,8 316,16 322,36 C316,58 250,66 166,66 C84,66 16,58 10,36 Z', '#8DBB77', stroke=INK, width=4)
    return out + line('M40,30 C70,18 130,15 190,16', '#C4E0A2', 6) + tuft(44, 50, 0.34, '#6F9A5C', '#B4D892') + tuft(286, 48, 0.34, '#6F9A5C', '#B4D892')

def draw():
    out = rect(0, 0, 1080, 2340, 'url(#sky)') + circle(860, 300, 340, 'url(#sun)')
    for i, (x, w, h, foot) in enumerate([(140, 300, 420, 1050), (960, 330, 520, 1120), (540, 260, 300, 980), (320, 240, 260, 1500), (820, 300, 360, 1640)]): out += peak(x, w, h, foot, 'url(#far)', 'url(#far_shade)', 300+i)
    picture('pictures/hideout/backdrop', 1080, 2340,
        [linear('sky', (0, '#4C93B8'), (0.3, '#8CC6D4'), (0.6, '#DDEEDF'), (0.8, '#F9E6CB'), (1, '#F3CFAE')), radial('sun', (0, '#FFFDF0', 0.9), (0.3, '#FFF5D6', 0.5), (1, '#FFF0C8', 0)),
         linear('far', (0, '#7FB4C2', 0.9), (0.9, '#D8EAE0', 0.1), (1, '#D8EAE0', 0)), linear('far_shade', (0, '#6FA4B5', 0.8), (0.9, '#D0E4DC', 0.05), (1, '#D0E4DC', 0))], out)
    picture('pictures/hideout/island', 332, 180, [], island())
    for name, heaps in [('cloud_1', [(150, 120, 1.1), (340, 130, 0.8)]), ('cloud_2', [(130, 130, 0.8), (300, 112, 1.15)])]:
        picture('pictures/hideout/' + name, 480, 160, [], ''.join(cloud(x, y, s, '#FFFDF6', 0.85) for x, y, s in heaps))

    for name, building in dict(CommandCenter=main_hall, BlackSmith=smithy, ArtifactMine=mine, SoulGather=spring, OfferingStone=quarry, LightHouse=beacon, Research=research, CommingSoon=coming_soon).items():
        shadow = path('M-150,0 C-120,-14 120,-14 150,0 C120,14 -120,14 -150,0 Z', '#2F3A22', 0.28)
        picture('pictures/hideout/' + name, 320, 344,
            [radial('soul', (0, '#C8FFF2', 0.8), (1, '#7FE8D0', 0)), radial('fire', (0, '#FFC46A', 0.7), (1, '#FF9A4A', 0))], place(160, 326, 1, shadow + building()))
