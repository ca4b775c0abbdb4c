"""Moves hero and enemies about the field as the battle rules do, and counts kills: the source of kill_time in balance.py.

The rules: the far enemies within the dash range are preferred, he dashes at 30, strikes after 0.067 s, ends after 0.333 s;
a blow hits all in the box around him; a killed enemy comes back elsewhere. Positions in world units.
"""
import math
import random

from balance import TABLES, rows

BOX, BODY = (3.2, 2.2), 0.35            # attack box of the hero's template, half the width of an enemy
DASH, RESPAWN = (rows('GlobalInfo', dataId=name)[0]['value'] for name in ('dashRange', 'stageRespawnTime'))
ENEMY_SPEED = rows('StageEnemyInfo', stat_type='moveSpeed')[0]['base_value']
COOL_TIME, REACH = 2.0, 1.0
FIELD = (-7.5, 7.5, -4.5, 2.5)

def run(enemies, hits, speed, seconds=120, step=1 / 60):
    dice = random.Random(1)
    x = y = clock = 0.0
    target, state, left, struck = None, 'spawn', 0.5, False
    field, coming, kills, blows, first = [], [], 0, 0, None

    def spawn():
        field.append({'x': dice.uniform(*FIELD[:2]), 'y': dice.uniform(*FIELD[2:]), 'hits': hits, 'spawn': 0.5,
                      'angry': False, 'cool': COOL_TIME, 'reach': REACH + dice.uniform(-0.2, 1), 'blow': 0.0})

    def distance(enemy):
        return math.hypot(enemy['x'] - x, enemy['y'] - y)

    def in_box(enemy):
        return abs(enemy['x'] - x) <= BOX[0] / 2 + BODY and abs(enemy['y'] - y) <= BOX[1] / 2 + BODY

    for _ in range(enemies):
        spawn()
    while clock < seconds:
        clock += step
        while coming and coming[0] <= clock:
            coming.pop(0)
            spawn()
        for enemy in field:
            if enemy['spawn'] > 0:
                enemy['spawn'] -= step
                continue
            enemy['cool'] -= step
            far = distance(enemy)
            enemy['angry'] |= far < 1.4
            if enemy['blow'] > 0:
                enemy['blow'] -= step
                if enemy['blow'] <= 0:
                    blows += 1
                    enemy['cool'] = COOL_TIME
            elif enemy['angry'] and far > enemy['reach'] + 0.3:
                enemy['x'] += (x - enemy['x']) / far * ENEMY_SPEED * step
                enemy['y'] += (y - enemy['y']) / far * ENEMY_SPEED * step
            elif enemy['angry'] and enemy['cool'] <= 0:
                enemy['blow'] = 0.35
        if state == 'spawn':
            left -= step
            state = 'idle' if left <= 0 else state
        elif state == 'idle':
            if target is None:
                near = sorted((e for e in field if distance(e) <= DASH), key=distance, reverse=True)
                weights = [5 - 4 * i / max(1, len(near) - 1) for i in range(len(near))]
                target = dice.choices(near, weights)[0] if near else min(field, key=distance, default=None)
            if target:
                state, left, struck = ('attack', 0.0, False) if in_box(target) else ('move', 0.0, False)
        elif state == 'move':
            if target is None or in_box(target):
                state = 'idle'
                continue
            far = distance(target)
            way = min((30 if far < DASH else 5) * step, far)
            x, y = x + (target['x'] - x) / far * way, y + (target['y'] - y) / far * way
        else:
            left += step * speed
            if not struck and left >= 0.06666:
                struck = True
                for enemy in [e for e in field if in_box(e) or e is target]:
                    enemy['hits'] -= 1
                    enemy['angry'] = True
                    if enemy['hits'] <= 0:
                        field.remove(enemy)
                        coming.append(clock + RESPAWN)
                        kills, first = kills + 1, first or clock
                        target = None if enemy is target else target
            if left >= 0.33333:
                state = 'idle'
    return kills / seconds, blows / seconds, first

if __name__ == '__main__':
    print('enemies  speed  hits to kill: kills a second (balance.py takes), blows taken a second, first kill')
    for enemies in sorted({row['spawnEnemyCount'] for row in TABLES['StageGeneratorInfo']}):
        for speed in (1.0, 1.6):
            row = []
            for hits in (1, 2, 3, 5, 8):
                kills, blows, first = run(enemies, hits, speed)
                row.append(f'{hits}: {kills:.1f} ({1 / (0.09 + hits * (1 / 3 / speed + 0.03) / 1.85):.1f}) {blows:.1f} {first:.1f}s')
            print(f'{enemies:7} {speed:6}  ' + '   '.join(row))
