"""Cords with what one ties into them, rings of metal, rings of jade, and the sacred ones."""
from .parts import *

def loop(material, stripe=None, r=30, wide=9, y=0):
    return ring(0, y, r, flat[material], wide, 3.5) + (line(' '.join(f'M{math.cos(a)*(r-wide*0.4):.1f},{y+math.sin(a)*(r-wide*0.4):.1f} L{math.cos(a+0.16)*(r+wide*0.4):.1f},{y+math.sin(a+0.16)*(r+wide*0.4):.1f}' for a in (2*math.pi*i/22 for i in range(22))), stripe, 2.8) if stripe else '')
def around(count, draw, start=0): return ''.join(place(0, 0, 1, draw(i), turn=start + 360/count*i) for i in range(count))
def crown(out, y=-30): return place(0, y, 1, out)

def cords():
    thing('accessory_1', cord('M-6,28 C-20,34 -20,46 -30,56 M4,28 C12,38 8,48 18,58', flat['sack'], 7, 3.5) + line('M-30,56 L-38,58 M-30,56 L-30,66 M18,58 L26,62 M18,58 L14,68', dark['sack'], 3) + ring(0, -4, 30, flat['sack'], 7, 3.5) + line('M-27,-18 L-20,-12 M-32,-2 L-24,-2 M20,-28 L15,-20 M30,-8 L22,-6', dark['sack'], 3) + solid('M-14,22 C-6,16 6,16 14,22 C16,32 8,38 0,38 C-8,38 -16,32 -14,22 Z', of('iron')) + circle(0, 27, 4.5, INK))
    fish = solid('M-4,16 C16,14 26,26 26,36 C26,46 16,58 -4,56 C-10,52 -13,46 -14,40 L-28,50 L-26,36 L-28,22 L-14,32 C-13,26 -10,20 -4,16 Z', of('blue')) + circle(12, 30, 3.4, INK) + line('M2,26 C-3,32 -3,40 2,46', '#D6ECFF', 3)
    thing('accessory_2', loop('sack', dark['sack'], 30, 12, -14) + place(2, 0, 0.95, fish))
    thing('accessory_3', ring(0, 0, 32, flat['bark'], 7, 3.5) + around(5, lambda i: cord('M30,-8 C44,-2 20,8 34,14', flat['moss'], 4, 2.5)) + around(5, lambda i: leaf(0, -34, 0.8, 50 if i % 2 else -40, 'green' if i % 2 else 'moss'), 20) + place(0, 34, 1, solid('M-10,0 C-10,16 -4,22 0,25 C4,22 10,16 10,0 Z', of('orange')) + solid('M-14,2 C-14,-10 14,-10 14,2 Z', of('bark'))))
    thing('accessory_4', cord('M-34,-30 C-34,10 34,10 34,-30', flat['leather'], 6, 3.5) + feather(-17, 2, 0.95, 200, 'cream', 'ink') + feather(18, 2, 0.95, 160, 'cream', 'red') + solid('M-11,2 C-4,-2 4,-2 11,2 C12,22 6,36 -4,48 C-6,34 -12,20 -11,2 Z', of('bone')) + solid('M-12,-4 L12,-4 L11,7 L-11,7 Z', flat['red'], 4) + gem(-27, -8, 5, flat['teal']) + gem(27, -8, 5, flat['teal']))
    knot = lambda colour: ''.join(ring(x, y, 12, flat[colour], 6, 3) for x, y in ((-15, -14), (15, -14), (-13, 9), (13, 9)))
    thing('accessory_5', line('M0,-26 L0,-48', INK, 11) + line('M0,-26 L0,-48', flat['red'], 5) + knot('red') + tassel(-10, 36, 'red', 0.85, 8) + tassel(10, 36, 'red', 0.85, -8) + donut(0, 26, 14, 4, 'gold', 4, 0) + solid('M-11,-12 L0,-23 L11,-12 L0,-1 Z', flat['red'], 4) + line('M-4,-12 L0,-16 L4,-12', light['red'], 3))
    thing('accessory_6', loop('teal', '#FFFFFF', 28, 11, -12) + wing(-10, 20, 0.9, -82) + wing(10, 20, 0.9, 82, flip=True) + place(0, 26, 1, circle(0, 0, 15, INK) + circle(0, 0, 11, flat['gold']) + line('M-9,2 L9,2', INK, 3.5) + circle(0, 6, 3, INK) + shine('M-5,-5 L-1,-7', 3)))
    thing('accessory_7', solid('M-40,-22 C-20,-36 20,-36 40,-22 L40,8 C20,22 -20,22 -40,8 Z', of('navy')) + line('M-36,-18 L-16,14 L4,-28 L24,14 L38,-14 M-36,6 L-18,-26 L4,16 L22,-26 L38,6', '#FFFFFF', 4.5) + tassel(-16, 18, 'yellow', 0.9) + tassel(16, 18, 'yellow', 0.9) + solid('M0,-30 L20,-10 L0,10 L-20,-10 Z', of('iron')) + circle(0, -10, 7, '#D84C38') + shine('M-12,-10 L-2,-20', 3))
    thing('accessory_8', ''.join(cord(f'M{-34+o},{-6+o*0.7} C{-30+o},{-34-o*0.3} {30-o},{-34-o*0.3} {34-o},{-6+o*0.7} C{30-o},{24+o*0.3} {-30+o},{24+o*0.3} {-34+o},{-6+o*0.7} Z', flat['red'], 6, 3) for o in (0, 11)) + cord('M20,12 C34,26 26,40 12,44', flat['red'], 6, 3) + solid('M16,40 C0,34 -12,46 -4,58 C2,64 12,62 14,56 L6,54 C2,56 0,52 4,48 C8,46 12,48 14,50 Z', of('iron'), 4) + line('M-14,-34 L-14,18 M-3,-36 L-3,20', INK, 12) + line('M-14,-33 L-14,17 M-3,-35 L-3,19', flat['yellow'], 6))

def metal():
    band = lambda material, r=32, hole=21: donut(0, 8, r, hole, material)
    thing('accessory_9', band('iron') + line('M-26,22 L-12,30 M-30,12 L-17,18 M-31,0 L-19,4', INK, 10) + line('M-26,22 L-12,30 M-30,12 L-17,18 M-31,0 L-19,4', flat['green'], 5.5) + solid('M-12,-34 L12,-34 L16,-22 L-16,-22 Z', of('iron')))
    thing('accessory_10', around(11, lambda i: '' if i == 0 else circle(0, -30, 10.5, INK) + circle(0, -30, 7.5, flat['wood']) + circle(-2, -32, 2.4, light['wood'])) + gem(0, -32, 13, flat['orange'], 4) + tassel(0, 36, 'orange', 0.85))
    thing('accessory_11', band('steel', 30, 21) + crown(solid('M-28,0 C-28,-9 -10,-8 -8,-14 C-6,-24 6,-24 8,-14 C10,-8 28,-9 28,0 C28,9 10,8 8,12 C6,18 -6,18 -8,12 C-10,8 -28,9 -28,0 Z', of('iron')) + line('M-16,8 L16,-10', '#D84C38', 5.5), -22) + shine('M-20,-24 L-14,-25', 3))
    thing('accessory_12', band('copper') + crown(solid('M-18,-18 L18,-18 L20,12 L-20,12 Z', of('red')) + emblem('book', 0, -3, 0.68, '#FFF6E4'), -24))
    thing('accessory_13', solid('M-32,-40 L-16,-40 C-26,-10 -22,20 0,20 C22,20 26,-10 16,-40 L32,-40 C46,0 36,40 0,40 C-36,40 -46,0 -32,-40 Z', of('copper')) + studs([(-30, -24), (30, -24), (-33, -4), (33, -4), (-25, 17), (25, 17)], '#5E3620', 2.6) + solid('M-36,-46 L-13,-46 L-13,-34 L-36,-34 Z', of('leather'), 4) + solid('M36,-46 L13,-46 L13,-34 L36,-34 Z', of('leather'), 4) + cord('M-14,-40 C-6,-30 6,-30 14,-40', flat['leather'], 5, 3) + gem(0, 30, 5, flat['red']))
    thing('accessory_14', band('silver') + wing(-8, -20, 0.8, -58) + wing(8, -20, 0.8, 58, flip=True) + crown(circle(0, 0, 20, INK) + circle(0, 0, 15.5, flat['blue']) + emblem('star', 0, 0, 0.6, flat['yellow'], INK) + shine('M-11,-6 C-9,-11 -6,-13 -2,-14', 3), -26))
    thing('accessory_15', band('violet', 30, 20) + crown(circle(0, 0, 26, INK) + circle(0, 0, 21.5, '#FFFFFF') + f'<path transform="scale(1.07)" d="{"M0,-19 C10.5,-19 19,-10.5 19,0 C19,10.5 10.5,19 0,19 C-5.2,19 -9.5,14.8 -9.5,9.5 C-9.5,4.3 -5.2,0 0,0 C5.2,0 9.5,-4.3 9.5,-9.5 C9.5,-14.8 5.2,-19 0,-19 Z"}" fill="{flat["ink"]}"/>\n' + circle(0, -10, 3.4, flat['ink']) + circle(0, 10, 3.4, '#FFFFFF'), -20))
    thing('accessory_16', band('gold', 33, 21) + crown(tiger(0, 0, 0.66, 7), -24))

def jade():
    # Hero and Epic: the stone itself is cut, and no two have the same edge.
    vein = lambda material: line('M14,30 C22,26 28,18 30,10 M-31,6 C-29,0 -31,-6 -28,-12 M8,-30 L16,-27', dark[material], 3.4, 0.7)
    thing('accessory_17', solid('M-8,-38 C-42,-30 -46,16 -22,32 C4,48 44,30 40,-8 C38,-26 26,-36 12,-38 L7,-15 C18,-12 20,2 12,10 C2,18 -16,12 -15,-2 C-14,-10 -8,-14 -3,-15 Z', of('orange')) + vein('orange') + shine('M-30,-8 C-28,-20 -22,-27 -14,-30', 5) + cord('M2,-44 C-6,-30 10,-24 0,-8 M0,-8 C14,-6 22,-16 34,-20', flat['ink'], 5, 3) + streamers(24, 24, 'ink', 0.9, -20))
    thing('accessory_18', around(8, lambda i: solid('M-9,-28 C-8,-38 2,-42 12,-50 C12,-40 10,-34 9,-28 Z', flat['violet'], 4.5)) + donut(0, 0, 34, 14, 'violet') + line('M-16,-22 L-8,-18 M18,-20 L22,-10 M18,20 L10,24 M-20,18 L-24,10', '#3A2466', 4))
    thing('accessory_19', donut(0, 0, 38, 15, 'moss') + vein('moss') + cord('M-42,22 C-20,36 14,40 26,14 C34,-6 20,-28 34,-46', flat['bark'], 7, 3) + leaf(30, -22, 0.85, 70) + leaf(28, 2, 0.8, 100) + leaf(8, 32, 0.8, 200) + leaf(-20, 34, 0.75, 190) + flower(33, -44, 0.62, 'white', '#F5C443'))
    thing('accessory_20', donut(0, 0, 38, 15, 'ice') + line('M-27,10 C-22,2 -14,6 -18,12 M16,-22 C22,-28 28,-20 24,-15 M12,26 C18,20 26,24 22,18', '#4F8FDC', 3.4) + place(0, 0, 0.62, solid('M-9,-56 L0,-72 L9,-56 L9,30 L-9,30 Z', of('steel'), 6) + line('M0,-54 L0,22', '#8FA2B2', 4) + solid('M-22,28 L22,28 L22,40 L-22,40 Z', of('silver'), 6) + solid('M-6,40 L6,40 L6,66 L-6,66 Z', flat['blue'], 6), turn=38))
    thing('accessory_21', donut(0, 8, 36, 17, 'blue') + solid('M-28,-16 L-32,-46 L-16,-34 L0,-54 L16,-34 L32,-46 L28,-16 C12,-24 -12,-24 -28,-16 Z', of('gold')) + gem(0, -33, 6.5, '#E2452F') + circle(-20, -27, 3.4, '#FFFFFF') + circle(20, -27, 3.4, '#FFFFFF') + spark(30, 2, 12))
    thing('accessory_22', around(8, lambda i: solid('M0,-14 C-20,-22 -18,-46 0,-46 C18,-46 20,-22 0,-14 Z', of('pink'), 5)) + around(8, lambda i: line('M0,-28 L0,-38', light['pink'], 4)) + donut(0, 0, 22, 11, 'gold', 4) + around(8, lambda i: circle(0, -17, 3, '#FFFFFF')) + spark(28, -28, 13))
    claw = lambda i: solid('M-11,-22 C-16,-36 -10,-46 2,-50 C0,-42 4,-36 10,-22 Z', of('gold'), 4.5)
    thing('accessory_23', donut(0, 0, 38, 16, 'yellow') + around(4, claw, 45) + around(4, lambda i: line('M-6,-30 L6,-30', dark['yellow'], 4)) + gem(0, -36, 10, '#E2452F', 4.5) + spark(-30, 4, 12) + spark(26, 22, 9))
    thing('accessory_24', donut(-15, 12, 31, 17, 'jade') + donut(16, -14, 31, 17, 'white') + solid('M-14,-18.5 C2,-20 16,-6 16,12 L2,12 C2,4 -5,-5 -15,-5 Z', flat['jade'], 0.1) + line('M-14,-19 C2,-20 16,-6 16,11 M2,10 C1,2 -6,-5 -15,-5', INK, 5) + cloud(-26, 34, 0.85) + solid('M22,30 C14,22 30,14 34,22 C42,18 50,28 42,38 C36,46 24,42 22,30 Z', of('peach'), 4.5) + leaf(36, 22, 0.5, 40) + spark(-30, -14, 12))

def sacred():
    # The Fox Queen's: she sleeps around the finger, her tail over her nose.
    thing('accessory_25', solid('M20,-30 C44,-22 50,10 34,30 C18,50 -18,50 -34,28 C-48,8 -42,-20 -20,-32 L-10,-16 C-24,-8 -26,8 -18,17 C-8,28 10,28 19,16 C26,6 22,-8 10,-14 Z', of('orange')) + path('M34,30 C18,50 -18,50 -34,28 L-30,24 C-16,40 16,40 30,24 Z', dark['orange'], 0.6) + solid('M20,-32 C36,-30 46,-18 46,-4 C36,-6 26,-2 18,6 C20,-6 12,-14 6,-16 Z', of('white'), 4.5) +
          solid('M-34,-26 L-38,-54 L-22,-44 C-14,-48 -6,-48 0,-44 L14,-56 L14,-28 C10,-14 2,-8 -8,-4 C-20,-6 -30,-14 -34,-26 Z', of('orange')) + path('M-30,-22 C-22,-26 -16,-22 -10,-14 C-4,-22 2,-28 12,-26 C8,-14 2,-8 -8,-4 C-18,-7 -26,-12 -30,-22 Z', '#FFF6E4') + line('M-26,-30 C-22,-26 -18,-26 -15,-29 M-4,-30 C0,-26 4,-27 7,-31', INK, 3.6) + circle(-9, -8, 4, INK) + gem(-10, -44, 6, '#E2452F') + spark(34, 34, 13), behind=aura('fox'))
    # The Dragon King's: a dragon bites for its pearl.
    spikes = around(9, lambda i: solid('M-8,-34 L2,-50 L8,-33 Z', flat['ice'], 4) if i not in (0, 1, 8) else '')
    thing('accessory_26', spikes + donut(0, 0, 37, 22, 'blue') + line(' '.join(f'M{math.cos(a)*25:.1f},{math.sin(a)*25:.1f} L{math.cos(a+0.12)*34:.1f},{math.sin(a+0.12)*34:.1f}' for a in (0.1 + i*0.3 for i in range(11))), '#CFF1FF', 3) +
          solid('M-44,-30 C-46,-44 -32,-50 -22,-46 L-30,-62 L-10,-48 C-2,-50 8,-44 14,-36 L4,-30 L12,-24 C4,-14 -10,-14 -18,-16 C-28,-12 -40,-16 -44,-30 Z', of('blue')) + solid('M-20,-46 C-22,-58 -14,-66 -2,-66 C-8,-60 -8,-52 -6,-47 Z', of('gold'), 4) + circle(-10, -37, 4.2, '#FFE25A') + circle(-9, -37, 2, INK) + line('M-38,-28 C-32,-22 -28,-24 -24,-28', '#CFF1FF', 3.5) + gem(28, -30, 12, '#F2FDFF', 4.5) + spark(44, -46, 11), behind=aura('wave'))
    # The Moon Lady's: the moon wears a chain of stars.
    thing('accessory_27', donut(0, 16, 33, 22, 'silver') + crown(solid('M-32,-16 C-26,14 26,14 32,-16 C44,10 24,32 0,32 C-24,32 -44,10 -32,-16 Z', of('yellow')) + shine('M-30,6 C-24,20 -12,26 0,26', 4), -42) + place(0, -42, 1, solid('M-11,2 C-14,-8 -8,-14 -8,-14 C-14,-24 -12,-34 -8,-34 C-3,-34 -2,-24 -2,-16 L2,-16 C2,-24 3,-34 8,-34 C12,-34 14,-24 8,-14 C8,-14 14,-8 11,2 C8,10 -8,10 -11,2 Z', '#FFFFFF', 4.5) + circle(-4, -5, 2, '#D84C38') + circle(4, -5, 2, '#D84C38')) + gem(0, 43, 7, '#B9A8FF', 3.5) + spark(-38, -36, 11) + spark(40, -30, 9) + spark(-40, 34, 8), behind=aura('moon'))
    # The Thunder God's: a storm that was tied into a circle.
    bolts = around(6, lambda i: solid('M-6,-28 L8,-30 L2,-40 L14,-42 L-4,-60 L-2,-47 L-13,-44 Z', of('yellow'), 4))
    thing('accessory_28', bolts + donut(0, 0, 33, 20, 'violet') + around(6, lambda i: line('M-8,-26 L8,-26', '#E6D6FF', 3.4), 30) + place(0, 0, 1, circle(0, 0, 15, INK) + circle(0, 0, 11, flat['red']) + line('M-3,4 C-7,-4 3,-8 5,-1 C6,4 0,5 -1,2', '#FFF0BE', 3.2)) + spark(30, -30, 11), behind=aura('bolt'))
    # Heaven's: a small sun between two wings.
    thing('accessory_29', wing(-14, -22, 1.2, -66) + wing(14, -22, 1.2, 66, flip=True) + donut(0, 18, 32, 20, 'white') + line('M-24,30 C-14,44 14,44 24,30', flat['gold'], 5) + crown(around(8, lambda i: solid('M-5,-15 L0,-29 L5,-15 Z', of('gold'), 3.5)) + circle(0, 0, 20, INK) + circle(0, 0, 16, flat['gold']) + gem(0, 0, 9, '#4FC8F0', 2.5), -24) + spark(32, 36, 11), behind=aura('heaven'))
    # The Nameless: five pieces that nobody holds together.
    piece = lambda i: f'M-15,-{36 + i % 2 * 3} C-6,-{42 + i % 2 * 3} 8,-{42 + i % 2 * 3} 17,-{34 + i % 2 * 3} L8,-17 C4,-20 -4,-20 -8,-18 Z'
    thing('accessory_30', around(5, lambda i: path(piece(i), '#35E8C8', 0.5, stroke='#6FF5E4', width=16)) + around(5, lambda i: solid(piece(i), of('night'), 4.5) + line(('M-4,-33 L4,-28', 'M-4,-28 L2,-34 L5,-27', 'M0,-35 L0,-27', 'M-4,-31 L5,-31', 'M-4,-34 L0,-28 L4,-34')[i], '#35E8C8', 4)) + circle(0, 0, 7, '#7CFFF0') + circle(0, 0, 3.5, '#FFFFFF'), behind=aura('void'))

def draw():
    for family in (cords, metal, jade, sacred): family()
