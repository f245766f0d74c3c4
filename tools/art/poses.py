"""What heroes do on the stage: strike, reel, fall, rejoice."""

from dataclasses import replace

from puppet import Pose

# The four pictures that stand for all movements of an action.
PICTURES = {"Idle": "stand", "Hit": "reel", "Atk": "blow", "Cast": "call"}

HATS = ("helm", "hat", "crown", "turban", "cap", "wreath", "circlet")  # these fly off
GLAD = "glad"  # a mood: who helps beams, who fights looks fierce

# fmt: off
# Back for it, the blow, and where it ends, by what he holds. All others swing it.
BLOWS = {
    "swing": (
        Pose(near=(168, 196), prop=-40, far=(64, 96), bend=-16, nod=10, sink=8, shift=-10, steps=(-12, 0), raised=True, behind=True),
        Pose(near=(104, 92), prop=62, far=(-66, -100), bend=24, nod=-14, sink=12, shift=10, steps=(-16, 16), cloak=34),
        Pose(near=(62, 56), prop=92, far=(-66, -100), bend=30, nod=-14, sink=16, shift=14, steps=(-16, 16), cloak=22),
    ),
    "spear": (
        Pose(near=(-42, 62), prop=74, far=(72, 88), bend=-8, sink=10, shift=-12, steps=(-12, 0), raised=True),
        Pose(near=(90, 90), prop=79, far=(-70, -96), bend=18, nod=-10, sink=12, shift=14, steps=(-18, 18), cloak=32),
        Pose(near=(84, 88), prop=84, far=(-60, -80), bend=22, nod=-10, sink=14, shift=16, steps=(-18, 18), cloak=22),
    ),
    "shield": (
        Pose(near=(-24, 66), prop=-12, far=(-50, 24), bend=-12, nod=6, sink=12, shift=-12, steps=(-12, 0)),
        Pose(near=(88, 94), prop=6, far=(-74, -100), bend=18, nod=-8, sink=12, shift=14, steps=(-18, 18), cloak=34),
        Pose(near=(76, 92), prop=14, far=(-60, -80), bend=22, nod=-8, sink=14, shift=16, steps=(-18, 18), cloak=24),
    ),
    "bow": (
        Pose(near=(84, 92), prop=0, far=(36, 100), bend=-8, nod=4, sink=6, shift=-8, steps=(-12, 4), raised=True),
        Pose(near=(92, 94), prop=16, far=(-84, -110), bend=10, nod=-4, sink=8, shift=6, steps=(-16, 14), cloak=30),
        Pose(near=(84, 90), prop=34, far=(-70, -80), bend=12, nod=-4, sink=8, shift=6, steps=(-16, 14), cloak=20),
    ),
}
BLOWS["fan"] = BLOWS["shield"]  # it slaps

POSES = {
    "stand": Pose(),
    "breathe": Pose(near=(16, 98), far=(-42, 26), prop=2, bend=1.6, nod=-2.5, sink=-1.5, cloak=5),
    "heft": Pose(near=(30, 128), far=(-36, 32), prop=-14, bend=-3, nod=9, sink=1, cloak=3),
    "peer": Pose(near=(14, 88), far=(72, 158), prop=4, bend=9, nod=4, sink=4, cloak=4, raised=True),
    "loosen": Pose(near=(-6, 66), far=(-58, -24), prop=10, bend=-5, nod=-12, sink=2, cloak=8),
    "back": None, "blow": None, "end": None,  # of BLOWS
    "gather": Pose(near=(30, 104), far=(30, 112), prop=8, bend=14, nod=10, sink=20, mood=GLAD, raised=True, cloak=-6),
    "call": Pose(near=(128, 164), far=(-108, -142), prop=2, bend=-8, nod=-6, sink=-4, cloak=22, mood=GLAD, spark=True),
    "cast": Pose(near=(112, 104), far=(-70, -112), prop=36, bend=14, nod=-6, sink=6, shift=6, steps=(-10, 12), cloak=34, mood=GLAD, spark=True),
    "reel": Pose(near=(44, 64), far=(58, 104), prop=44, bend=-24, nod=20, sink=8, shift=-12, steps=(-12, 6), lifts=(0, 14), cloak=-10, hat=(10, -12, 10), mood="hurt", raised=True),
    "struck": Pose(near=(104, 112), far=(-88, -122), prop=44, bend=-38, nod=30, sink=14, shift=-20, steps=(-16, 16), lifts=(0, 26), cloak=-16, hat=(22, -42, 34), mood="bare hurt"),
    "sway": Pose(near=(20, 70), far=(-20, 20), prop=16, bend=14, nod=12, sink=8, shift=4, mood="hurt"),
    "press": Pose(near=(-40, 20), far=(-60, -10), prop=40, bend=16, nod=14, sink=34, mood="hurt", hat=(0, 6, 0)),
    "duck": Pose(near=(34, 62), far=(-70, 30), prop=34, bend=20, nod=12, sink=34, steps=(-8, 8), mood="hurt"),
    "buckle": Pose(near=(36, 20), far=(-40, -10), prop=58, bend=-12, nod=-20, sink=30, shift=4, cloak=24, hat=(-8, -74, -70), mood="bare hurt"),
    "sink": Pose(near=(66, 58), far=(50, 40), prop=34, bend=46, nod=30, sink=52, shift=-8, cloak=-34, hat=(94, -76, -430), mood="bare hurt"),
    "cheer": Pose(near=(118, 164), far=(-120, -152), prop=-2, bend=-6, nod=-8, sink=-4, cloak=20, hat=(-6, -66, -24), mood="bare triumphant"),
    "proud": Pose(near=(84, 148), far=(-48, 40), prop=-6, bend=-4, nod=-6, cloak=8, mood="triumphant"),
    "bow": Pose(near=(70, 74), far=(24, 74), prop=18, bend=40, nod=16, sink=8, shift=-8, steps=(-10, 8), cloak=-26, mood="triumphant", raised=True),
    "sad": Pose(near=(8, 84), far=(20, 100), prop=-4, bend=8, nod=14, sink=6, mood="hurt", raised=True),
}
# fmt: on


def poses(look):
    """What a hero can do on the stage, each with the things that he holds."""
    blows = dict(zip(("back", "blow", "end"), BLOWS.get(look.prop, BLOWS["swing"])))
    glad = "triumphant" if look.kind == "assist" else "striking"
    made = {}
    for name, pose in POSES.items():
        pose = pose or replace(blows[name], mood="striking")
        mood = glad if pose.mood == GLAD else pose.mood
        made[name] = replace(pose, mood=mood, hat=pose.hat if look.head in HATS else (0, 0, 0))
    return made
