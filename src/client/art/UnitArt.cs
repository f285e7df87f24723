using System.Collections.Concurrent;
using Engine;
using KalnClient;
using Engine.Views;
using KalnBattle;

namespace Art;

/// <summary>Models of all units, made from the configuration that the battle uses.</summary>
public static class UnitArt
{
    /// <summary>Adjusts the builder's sizes, so that a unit of size 1 fills its tile.</summary>
    private const float Scale = 1.18f;

    /// <summary>The scale on the board. It leaves ground free between figures on neighbouring tiles, or they would be one heap.</summary>
    private const float BoardScale = 1;

    /// <summary>The greatest height of a head in the world: a higher one would reach the bars of the unit in the row behind.</summary>
    private const float HighestHead = 2.05f;

    /// <summary>The height of the face's middle above the neck.</summary>
    private const float AboveSkull = 0.35f;

    /// <summary>How many heroes stay ready after they have left their stage, so that nobody who goes back to one has to wait.</summary>
    private const int MostWhoLeft = 12;

    private static readonly ConcurrentDictionary<(UnitLook, float), Lazy<UnitShape>> _shapes = new();

    /// <summary>The heroes that stand on no stage any more, the last one at the end.</summary>
    private static readonly List<string> _whoLeft = [];
    private static volatile Dictionary<string, UnitLook> _looks = [];

    /// <summary>The places of a squad's other members around the first.</summary>
    private static readonly (float X, float Z, float Turn, float Size)[] _formation =
        [(0.92f, -0.30f, 14, 0.94f), (-0.90f, -0.36f, -14, 1), (0.46f, -0.98f, 8, 0.9f), (-0.52f, -1.02f, -10, 0.92f), (0, 0.86f, 4, 0.88f), (1.2f, 0.5f, 18, 0.86f), (-1.2f, 0.5f, -18, 0.86f)];

    /// <summary>The places in a pack on the board: a few creatures with room between them are known, and a heap of many is not. The first one is the last to fall, and then stands nearly in the middle.</summary>
    private static readonly (float X, float Z, float Turn, float Size)[] _swarm = [(0, 0.40f, 0, 1), (1.04f, -0.75f, 16, 0.95f), (-1.04f, -0.80f, -16, 1)];

    /// <summary>Finds the looks of these units; earlier ones are forgotten.</summary>
    public static void Know(IEnumerable<UnitConfiguration> units)
    {
        var found = UnitLooks.Find(units);
        // Every level of a unit looks the same.
        foreach (var (id, look) in found.ToArray()) found.TryAdd(KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(id), look);
        _looks = found;
    }

    /// <summary>Returns the look of a unit, a plain one for units that no configuration names.</summary>
    public static UnitLook Look(string unitId) => Find(unitId) ?? UnitLooks.Describe(new UnitConfiguration { Id = unitId });

    /// <returns>Null for units that are not in the content.</returns>
    public static UnitLook? Find(string unitId) => _looks.GetValueOrDefault(unitId) ?? _looks.GetValueOrDefault(KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(unitId));

    /// <summary>Starts to make models on other cores; <see cref="Model"/> then only waits for those that are not ready.</summary>
    /// <param name="isLarge">Whether they are needed for <see cref="LargeModel"/>.</param>
    public static Task Prepare(IEnumerable<UnitLook> looks, bool isLarge = false) => Task.WhenAll(looks.Distinct().Select(look => Task.Run(() => Shape(look, isLarge ? Large : Board))));

    /// <summary>Returns a model that faces along its depth axis and stands on the ground. Give it a place before its first frame, or keep it as a template.</summary>
    public static SceneObject Model(UnitLook look) => Model(look, Board);

    /// <summary>Returns a picture of head and shoulders on the colours of the unit's faction; <see cref="PortraitArt"/> tells more.</summary>
    public static Sprite Portrait(string unitId, int pixels) => PortraitArt.Get(Look(unitId), pixels);

    /// <summary>Returns a finer model for a stage, where a unit fills the screen.</summary>
    public static SceneObject LargeModel(UnitLook look)
    {
        lock (_whoLeft) _whoLeft.Remove(KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(look.UnitId));
        var model = Model(look, Large);
        model.Add<UnitMid>();
        return model;
    }

    /// <summary>Returns the height of the neck of a <see cref="LargeModel"/> above its feet.</summary>
    public static float NeckHeight(UnitLook look) => Shape(look, Large).Pivots[UnitBuilder.Skull].Y * Scale * look.Size;

    internal const float Board = 0.6f, Large = 2;

    internal static UnitShape Shape(UnitLook look, float detail)
    {
        while (true)
        {
            var shape = _shapes.GetOrAdd((look, detail), static key => new(() => key.Item1.IsTurncoat ? Mirrored(Shape(key.Item1 with { IsTurncoat = false }, key.Item2), UnitBuilder.IsEnemy(key.Item1)) : UnitBuilder.Bake(key.Item1, key.Item2)));
            if (shape.Value.Mesh != null) return shape.Value;
            _shapes.TryRemove(new((look, detail), shape));       // freed together with the package that held it
        }
    }

    private static UnitShape Mirrored(UnitShape shape, bool isEnemy) =>
        new(Solid.Mirror(shape.Mesh, (color, gloss) => UnitBuilder.ForSide(color, gloss, isEnemy)), [.. shape.Pivots.Select(Opposite)], [.. shape.Tips.Select(tip => (tip.Bone, Opposite(tip.At)))], Opposite(shape.Weapon), Opposite(shape.Hand));

    internal static Vector3 Opposite(Vector3 at) => at with { X = -at.X };

    /// <summary>Forgets the shape of a unit. Models on a board keep it; it is made anew for the next one.</summary>
    internal static void Forget(string unitId)
    {
        if (IsWanted(unitId)) return;
        foreach (var key in _shapes.Keys) if (key.Item2 == Board && IsOf(key.Item1, unitId)) _shapes.TryRemove(key, out _);
    }

    /// <summary>Forgets the finer shape of a unit, once enough others have left their stage after it.</summary>
    internal static void ForgetLarge(string unitId)
    {
        unitId = KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(unitId);
        lock (_whoLeft)
        {
            _whoLeft.Remove(unitId);
            _whoLeft.Add(unitId);
            if (_whoLeft.Count <= MostWhoLeft) return;
            unitId = _whoLeft[0];
            _whoLeft.RemoveAt(0);
        }
        foreach (var key in _shapes.Keys) if (key.Item2 == Large && IsOf(key.Item1, unitId)) _shapes.TryRemove(key, out _);
    }

    /// <summary>Whether the present configuration has this unit at another level, so that its shape is still needed.</summary>
    internal static bool IsWanted(string unitId) => _looks is var known && !known.ContainsKey(unitId) && known.ContainsKey(KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(unitId));

    /// <summary>Whether a look belongs to a unit. The looks can't be compared, as a battle that has begun by now may have given the unit another one.</summary>
    internal static bool IsOf(UnitLook look, string unitId) => KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(look.UnitId) == KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(unitId);

    /// <summary>Destroys the mesh of a look, which no model may use any more.</summary>
    internal static void Free(UnitLook look, float detail)
    {
        if (_shapes.TryRemove((look, detail), out var shape)) EngineObject.DestroyNow(shape.Value.Mesh);
    }

    /// <summary>Returns the scale of one body on the board. Those who share a tile with others have only a share of its room.</summary>
    internal static float ScaleOnBoard(UnitLook look, Vector3[] pivots, float share = 1) => Math.Min(BoardScale * look.Size * share, HighestHead / (pivots[UnitBuilder.Skull].Y + AboveSkull));

    internal static SceneObject Model(UnitLook look, float detail)
    {
        var shape = Shape(look, detail);
        var root = new SceneObject(look.UnitId);
        root.SetActive(false);
        // All members of a squad share one tile, and must not hide the neighbouring ones.
        var isSwarm = detail == Board && look.Plan == Plan.Pack && look.Members > 2;
        var room = look.Size * look.Members switch { < 3 => 1, _ when isSwarm => 0.8f, 3 => 0.85f, _ => 0.72f };
        var scale = detail == Board ? ScaleOnBoard(look, shape.Pivots, room / look.Size) : Scale * room;
        Fill(root, look, shape, scale, detail == Board);
        if (isSwarm) root.Transform.Find("Base")!.LocalPosition = new(0, 0, _swarm[0].Z);
        for (var i = 0; i + 1 < (isSwarm ? _swarm.Length : look.Members) && i < _formation.Length; i++)
        {
            var (x, z, turn, size) = isSwarm ? _swarm[i + 1] : _formation[i];
            var member = Child(root.Transform, $"Member_{i + 1}", new Vector3(x, 0, z) * room);
            member.LocalAngles = new(0, turn, 0);
            Fill(member.SceneObject, look, shape, scale * size, detail == Board);
        }
        var shadow = Child(root.Transform, "Blob_Shadow", default);
        shadow.SceneObject.Add<MeshRenderer>();
        root.SetActive(true);
        return root;
    }

    /// <summary>Builds one body: its bones below "Base", its mesh, and its animator.</summary>
    private static void Fill(SceneObject body, UnitLook look, UnitShape shape, float scale, bool isSmall)
    {
        var at = shape.Pivots;
        var ground = Child(body.Transform, "Base", default);
        ground.LocalScale = new(scale);
        // Only few units have a weapon with a hanging part, which needs one more bone.
        var bones = new Transform[UnitBuilder.Dangles(look.Weapon) ? UnitBuilder.Bones : UnitBuilder.Loose];
        bones[UnitBuilder.Root] = Child(ground, "Unit_Root_M", at[UnitBuilder.Root]);
        Bone(UnitBuilder.Chest, UnitBuilder.Root, "Chest_M");
        Bone(UnitBuilder.Skull, UnitBuilder.Chest, "Head_M");
        Bone(UnitBuilder.RightArm, UnitBuilder.Chest, "Arm_R");
        Bone(UnitBuilder.LeftArm, UnitBuilder.Chest, "Arm_L");
        Bone(UnitBuilder.Back, UnitBuilder.Chest, "Back_M");
        Bone(UnitBuilder.RightLeg, UnitBuilder.Root, "Leg_R");
        Bone(UnitBuilder.LeftLeg, UnitBuilder.Root, "Leg_L");
        if (bones.Length > UnitBuilder.Loose) Bone(UnitBuilder.Loose, UnitBuilder.RightArm, "Loose_R");

        Child(bones[UnitBuilder.Skull], "Head", new(0, AboveSkull, 0));
        Child(bones[UnitBuilder.Chest], "Chest", new(0, 0.4f, 0.3f));
        for (var i = 0; i < shape.Tips.Length && i < 7; i++)
            Child(bones[shape.Tips[i].Bone], i == 0 ? "WeaponTip" : $"WeaponTip{i + 1}", shape.Tips[i].At - at[shape.Tips[i].Bone]);

        var rig = body.Add<UnitRig>();
        (rig.Bones, rig.Rest, rig.Floats) = (bones, [.. bones.Select(b => b.LocalPosition)], look.Floats);
        if (isSmall) (rig.Look, rig.Liveliness, (rig.Raised, rig.Aside)) = (look, 2.5f, UnitBuilder.Held(look));
        else if (UnitBuilder.IsAimed(look.Weapon)) rig.Aside = UnitBuilder.AcrossChest;
        (rig.Aims, rig.Hooked) = (UnitBuilder.IsAimed(look.Weapon) || look.Weapon is Weapon.Pistol or Weapon.Rocket, look.Weapon switch { Weapon.Scythe or Weapon.GreatScythe => 70, Weapon.Axe => 34, Weapon.Club when look.Trade == Trade.Brawler => 44, _ => 0 });
        if (look.Plan == Plan.Walker) rig.Turret = bones[UnitBuilder.Chest];
        // Machines turn as a whole, and a part that hangs down points nowhere.
        if (isSmall && UnitBuilder.HasSides(look) && !UnitBuilder.Dangles(look.Weapon)) (rig.Weapon, rig.Hand) = (shape.Weapon, shape.Hand - at[UnitBuilder.RightArm]);
        (rig.Throws, rig.Mows, rig.Pierces, rig.IsLeftHanded) = (UnitBuilder.IsThrown(look.Weapon), look.Weapon == Weapon.GreatScythe, look.Weapon is Weapon.Spear or Weapon.Drills or Weapon.Rifle or Weapon.Longarm, UnitBuilder.IsLeftHanded(look, isSmall));
        var skin = Child(body.Transform, "Mesh", default).SceneObject.Add<SkinnedMeshRenderer>();
        (skin.Mesh, skin.Bones, skin.SharedMaterial) = (shape.Mesh, bones, look.IsGhost ? Materials.Ghost : Materials.Unit);
        body.Add<Animator>().Graph = UnitGraph.Get(look.Shots);

        void Bone(int bone, int parent, string name) => bones[bone] = Child(bones[parent], name, at[bone] - at[parent]);
    }

    /// <summary>Mirrors a figure on the board that is made for the other side. In a wide window the player's side looks right and the other one left, so that it would hold its weapon behind its body.</summary>
    public static void FightFor(SceneObject unit, bool isFriend)
    {
        foreach (var rig in unit.GetInChildren<UnitRig>(inactive: true))
            if (rig.Look is { } look && UnitBuilder.HasSides(look) && UnitBuilder.IsEnemy(look) == isFriend) rig.Mirror(look with { IsTurncoat = !look.IsTurncoat });
    }

    private static Transform Child(Transform parent, string name, Vector3 at)
    {
        var child = new SceneObject(name).Transform;
        child.SetParent(parent, false);
        child.LocalPosition = at;
        return child;
    }
}

/// <summary>The bones of a unit's body, by the builder's numbers, and their places at rest.</summary>
public sealed class UnitRig : Behaviour
{
    [Setting] internal Transform[] Bones = [];
    [Setting] internal Vector3[] Rest = [];
    [Setting] internal bool Floats;

    /// <summary>What the figure is made from. Null where it fills a stage, which has no sides.</summary>
    [Setting] internal UnitLook? Look;

    /// <summary>The angle in degrees by which the weapon in the right hand leans back; below 0 it points ahead.</summary>
    [Setting] internal float Raised;

    /// <summary>The angle in degrees by which the weapon turns to the right to point where the figure looks.</summary>
    [Setting] internal float Aside;

    /// <summary>Whether the weapon is thrown, so that the unit moves the same way for near and far attacks.</summary>
    [Setting] internal bool Throws;

    /// <summary>The way that the weapon in the right hand points while the arm is at rest. Zero if it has none.</summary>
    [Setting] internal Vector3 Weapon;

    /// <summary>The way from the right shoulder to the hand at rest.</summary>
    [Setting] internal Vector3 Hand;

    /// <summary>Whether the weapon pierces, and neither cuts nor crushes.</summary>
    [Setting] internal bool Pierces;

    /// <summary>Whether the weapon is a gun or a bow.</summary>
    [Setting] internal bool Aims;

    /// <summary>The angle in degrees between the weapon's shaft and the edge that strikes, which is ahead of it.</summary>
    [Setting] internal float Hooked;

    /// <summary>How often the unit strikes in its present attack.</summary>
    public int Blows { get; set; } = 1;

    /// <summary>What looks straight at whom the unit attacks, while the figure itself shows its side to the player. Null outside of battles.</summary>
    public Transform? Facing { get; set; }

    /// <summary>The upper part of a machine, which turns on legs that stand still. Null for other units.</summary>
    [Setting] internal Transform? Turret;

    /// <summary>Whether the weapon strikes from one side to the other, and not from above.</summary>
    [Setting] internal bool Mows;

    /// <summary>Whether all motions are mirrored.</summary>
    [Setting] internal bool IsLeftHanded;

    /// <summary>How far the unit moves while it is idle. On the board a quiet breath would be less than a pixel.</summary>
    [Setting] internal float Liveliness = 1;

    /// <summary>The hanging part of the weapon: the degrees by which it has swung forwards, and how far it is lying (1) instead of hanging (0).</summary>
    internal float Swing, Rests;

    /// <summary>The moment in its idle clip at which the unit looks about, between 0 and 1. Neighbours have very different ones.</summary>
    internal float Moment;

    /// <summary>Which one of its kind the figure is in its battle, from 0 on.</summary>
    public int Number { get; set; }

    /// <summary>How far and to which side, from -1 to 1, the figure's stance differs from the usual one of its kind.</summary>
    internal float Stance => Look switch
    {
        null => 0,
        // Of a hero there is mostly only one, who differs from his neighbours by his place.
        { Trade: Trade.None } when Number == 0 => 2 * Moment - 1,
        // Otherwise the bars of the cage would cross the face.
        _ when IsCaptive => 0,
        _ => (Number % 5) switch { 0 => -0.5f, 1 => 0.6f, 2 => 0.1f, 3 => -0.8f, _ => 0.35f },
    };

    /// <summary>The angle in degrees by which the head turns to the right, whatever the unit does, to show its face.</summary>
    public float Glance { get; set; }

    /// <summary>The side of the screen, left (-1) or right (1), for which the figure's hands and weapons are spread. 0 if it looks as well to both, or aims.</summary>
    public int BestSide => Look is not { } look || Aside != 0 || !UnitBuilder.HasSides(look) ? 0 : UnitBuilder.IsEnemy(look) ? -1 : 1;

    internal void FindMoment()
    {
        // Of three tiles that touch each other, each has another one of three moments.
        var place = Transform.Position.X / (2 * TileArt.Column) + Transform.Position.Z / (3 * TileArt.Row) + 1 / 6f;
        Moment = place - MathF.Floor(place);
    }

    /// <summary>How far a blow has thrown the figure off its place, in the world, and by which share it is pressed together.</summary>
    internal (Vector3 Way, float Pressed) Thrown;

    /// <summary>The level way in which the last blow went, in the world, of length 1. Zero before the first one.</summary>
    internal Vector3 Blow;

    /// <summary>How far the figure has stepped off its place, in the world, to let another one pass.</summary>
    internal Vector3 Stepped;

    /// <summary>Adds to a pose what does not come from the motion: the figure is where a blow has thrown it, its head is turned to the player, and the hanging part of the weapon points down, whatever the arm does.</summary>
    internal void Settle()
    {
        var (root, pressed) = (Bones[UnitBuilder.Root], Thrown.Pressed);
        root.LocalScale = new(1 + 0.6f * pressed, 1 - pressed, 1 + 0.6f * pressed);
        if (pressed > 0) root.LocalPosition = root.LocalPosition * new Vector3(1, 1 - pressed, 1) + root.Parent!.ToLocal(root.Parent.Position + Thrown.Way);
        if (Stepped != default) root.LocalPosition += root.Parent!.ToLocal(root.Parent.Position + Stepped);
        Bones[UnitBuilder.Skull].LocalRotation = Engine.Turn.About(Vector3.UnitY, Glance * (1 - Rests)) * Bones[UnitBuilder.Skull].LocalRotation;
        if (Bones.Length <= UnitBuilder.Loose) return;
        var arm = Bones[UnitBuilder.Root].LocalRotation * Bones[UnitBuilder.Chest].LocalRotation * Bones[UnitBuilder.RightArm].LocalRotation;
        var hanging = Quaternion.Inverse(arm) * Quaternion.CreateFromYawPitchRoll(0, Swing * MathF.PI / 180, 0);
        Bones[UnitBuilder.Loose].LocalRotation = Quaternion.Slerp(hanging, Quaternion.Identity, Rests);
    }

    /// <summary>Whether the unit stands in a cage, between whose bars it keeps its weapons while it is idle.</summary>
    public bool IsCaptive { get; set; }

    /// <summary>Holds what would stick out at the sides upright beside the body, as seen by the player. Call it when the body has its pose.</summary>
    internal void HoldIn()
    {
        // A gun is held with both hands, across the body.
        if (Weapon == default || Aims || Camera.Main is not { } camera) return;
        var (eye, chest) = (camera.Transform, Bones[UnitBuilder.Chest].Rotation);
        var (right, way, hand) = (eye.Right, Vector3.Transform(Weapon, chest), Vector3.Transform(Hand, chest));
        var side = MathF.Sign(Vector3.Dot(way, right));
        var lean = MathF.Atan2(MathF.Abs(Vector3.Dot(way, right)), Vector3.Dot(way, eye.Up)) * 180 / MathF.PI - Leaning;
        if (lean <= 0) return;
        Raise(UnitBuilder.RightArm, hand, side);
        if (Look?.Weapon is Art.Weapon.Drills or Art.Weapon.Sickles) Raise(UnitBuilder.LeftArm, hand - 2 * Vector3.Dot(hand, right) * right, -side);

        void Raise(int bone, Vector3 held, int outwards)
        {
            var (arm, turn) = (Bones[bone], Engine.Turn.About(eye.Forward, lean * outwards));
            arm.LocalRotation = Quaternion.Inverse(chest) * turn * chest * arm.LocalRotation;
            arm.LocalPosition += Vector3.Transform(held - Vector3.Transform(held, turn) - right * (Inwards * outwards), Quaternion.Inverse(chest));
        }
    }

    /// <summary>Takes a look whose bones are at the same places.</summary>
    internal void Wear(UnitLook look)
    {
        Look = look;
        Transform.Find("Mesh")!.Get<SkinnedMeshRenderer>()!.Mesh = UnitArt.Shape(look, UnitArt.Board).Mesh;
    }

    /// <summary>Takes the look that is the same but for the sides.</summary>
    internal void Mirror(UnitLook look)
    {
        IsLeftHanded = UnitBuilder.IsLeftHanded(look);
        Wear(look);
        (Rest, Weapon, Hand) = ([.. Rest.Select(UnitArt.Opposite)], UnitArt.Opposite(Weapon), UnitArt.Opposite(Hand));
        Swap(Bones[UnitBuilder.Root].Parent!);

        static void Swap(Transform parent)
        {
            foreach (var part in parent)
            {
                part.LocalPosition = UnitArt.Opposite(part.LocalPosition);
                Swap(part);
            }
        }
    }

    /// <summary>The angle in degrees by which a captive's weapons lean outwards, and how far he pulls in his hands.</summary>
    private const float Leaning = 20, Inwards = 0.08f;

    /// <summary>How far a pointing arm is moved towards the eye.</summary>
    private const float Nearer = 1.2f;

    /// <summary>How far a striking hand is at least ahead of the body's middle.</summary>
    private const float LeastAhead = 0.9f;

    /// <summary>Whether the unit can point its weapon at whom it attacks.</summary>
    internal bool Points => Facing != null && Weapon != default && Camera.Main != null;

    /// <summary>Moves the whole body towards whom the unit attacks.</summary>
    internal void Lunge(float up, float ahead)
    {
        var root = Bones[UnitBuilder.Root];
        root.LocalPosition = Rest[UnitBuilder.Root] + new Vector3(0, up, 0) + Vector3.Transform(Facing!.Forward, Quaternion.Inverse(root.Parent!.Rotation)) * ahead;
    }

    /// <summary>Turns the right arm until the weapon points, in the picture, to whom the unit attacks. Call it when the body has its pose.</summary>
    /// <param name="over">By how many degrees it points above the target, as seen by the player.</param>
    /// <param name="share">How far the arm turns there from its present pose.</param>
    /// <param name="reach">How far the arm is stretched out towards the target.</param>
    internal void Point(float over, float share, float reach = 0)
    {
        if (share <= 0) return;
        var (eye, arm) = (Camera.Main!.Transform, Bones[UnitBuilder.RightArm]);
        var (view, chest) = (eye.Forward, arm.Parent!.Rotation);
        var (to, now) = (Seen(Facing!.Forward), Seen(Vector3.Transform(Weapon, chest * arm.LocalRotation)));
        // Above is to the left of a way to the right.
        var angle = (MathF.Atan2(to.Y, to.X) - MathF.Atan2(now.Y, now.X)) * 180 / MathF.PI + (to.X >= 0 ? over : -over);
        var turned = Engine.Turn.About(view, MathF.IEEERemainder(angle, 360)) * chest * arm.LocalRotation;
        arm.LocalRotation = Quaternion.Slerp(arm.LocalRotation, Quaternion.Inverse(chest) * turned, share);
        // An arm that hangs down while the weapon points up would stay behind the body, and the blade would only cross the own face.
        var hand = Vector3.Transform(Hand, chest * arm.LocalRotation);
        var ahead = Vector3.Dot(Vector3.Transform(Rest[UnitBuilder.RightArm] * Vector3.UnitX, chest) + hand, Facing.Forward);
        var stretched = reach * Math.Clamp(0.5f - Vector3.Dot(hand, Facing.Forward), 0.6f, 1);
        reach = reach > 0 ? MathF.Max(stretched, reach * (LeastAhead - ahead)) : stretched;
        // Nearer to the eye it looks the same, but the body no longer hides it.
        arm.LocalPosition = Rest[UnitBuilder.RightArm] + Vector3.Transform(Facing.Forward * reach - view * (Nearer * share), Quaternion.Inverse(chest));

        Vector2 Seen(Vector3 way) => new(Vector3.Dot(way, eye.Right), Vector3.Dot(way, eye.Up));
    }

    /// <summary>Bends a bone away from the last blow, as seen by the player, and a little back from him, so that he sees the face.</summary>
    internal void Reel(int bone, float degrees)
    {
        var (it, across) = (Bones[bone], Camera.Main?.Transform.Right ?? Vector3.UnitX);
        var (axis, parent) = (Vector3.Cross(Vector3.UnitY, across) * Vector3.Dot(Blow, across) + across * 0.5f, it.Parent!.Rotation);
        it.LocalRotation = Quaternion.Inverse(parent) * Engine.Turn.About(axis, degrees) * parent * it.LocalRotation;
    }

    /// <summary>Turns the whole body until it lies on its back, across the picture: on the side to which a blow has thrown it, or else behind it.</summary>
    /// <param name="share">How far it has fallen.</param>
    internal void Lie(float share)
    {
        var (root, across) = (Bones[UnitBuilder.Root], Camera.Main?.Transform.Right ?? Vector3.UnitX);
        var (standing, near) = (root.Parent!.Rotation, Vector3.Cross(Vector3.UnitY, across));
        var side = Vector3.Dot(Thrown.Way, across);
        if (MathF.Abs(side) < 0.01f) side = -Vector3.Dot(Facing?.Forward ?? Vector3.Transform(Vector3.UnitZ, standing), across);
        // The head is a little nearer, or the player would see the soles and the hem.
        var head = Vector3.Normalize((side < 0 ? -across : across) + 0.25f * near + 0.12f * Vector3.UnitY);
        var right = Vector3.Normalize(Vector3.Cross(head, Vector3.UnitY + 0.6f * near));
        var face = Vector3.Cross(right, head);
        Matrix4x4 lying = new(right.X, right.Y, right.Z, 0, head.X, head.Y, head.Z, 0, face.X, face.Y, face.Z, 0, 0, 0, 0, 1);
        root.LocalRotation = Quaternion.Slerp(Quaternion.Identity, Quaternion.Inverse(standing) * Quaternion.CreateFromRotationMatrix(lying), share);
    }

    internal void Relax()
    {
        (Swing, Rests) = (0, 0);
        for (var i = 0; i < Bones.Length; i++) (Bones[i].LocalPosition, Bones[i].LocalRotation) = (Rest[i], Quaternion.Identity);
    }

    /// <summary>Turns a bone. The angles are in degrees: positive pitch leans forwards, yaw turns to the right, roll leans to the left.</summary>
    internal void Turn(int bone, float pitch, float yaw = 0, float roll = 0)
    {
        var side = IsLeftHanded ? -MathF.PI / 180 : MathF.PI / 180;
        Bones[bone].LocalRotation = Quaternion.CreateFromYawPitchRoll(yaw * side, pitch * MathF.PI / 180, roll * side);
    }

    internal void Move(int bone, float up, float ahead = 0) => Bones[bone].LocalPosition = Rest[bone] + new Vector3(0, up, ahead);
}
