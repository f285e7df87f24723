/*
 * Lists small moving components with a function that makes an example of each, for the model page
 * to show in its cells. With puts a component on a single arrow, Led adds a second, circling arrow
 * to follow, and the last entries have makers of their own because they need more parts. Every
 * maker returns a "Place" that holds its example, so movement happens beneath it and the place
 * itself is left where it is put. All arrows share one mesh, which is baked at the first call of
 * Arrow.
 */
using Art;
using Engine;

namespace KalnClient;

/// <summary>Shows the small components that move scenery and effects, each on the same arrow.</summary>
internal sealed class SceneryPartsPage : ModelPage
{
    public override string Name => "moving";
    public override int Order => 57;
    /// <summary>
    /// Half a cell is 2.7. The widest mover, the arrow with the ribbon, circles at 1.3 and its tip
    /// reaches 1 further, so it stays within 2.3.
    /// </summary>
    protected override Vector2 Cell => new(5.4f, 5.4f);
    protected override int Columns => 4;

    private static Mesh? _arrow;

    protected override IReadOnlyList<(string Name, Func<SceneObject> Make)> Models { get; } =
    [
        With<RotateObject>(it => it.localRotationSpeedY = 90), With<RotationScript>(), With<ScaleOverTime>(it => (it.scaleTo, it.scaleDuration) = (new(1.6f), 3)),
        With<ScaleObject>(it => it.targetScaleMultiplier = new(1, 1.1f, 1)), With<Orbit>(it => it.Radius = 1.2f), Led<OrientByMovement>(_ => { }), Led<LookAtObject>(null, (it, other) => it.target = other),
        Led<SimplePositionConstraint>(null, (it, other) => it.target = other), Led<InheritPosition>(null, (it, other) => it.parentPositionTransform = other), With<CameraFacingBillboard>(),
        With<RandomStartRotation>(it => it.randomRangeYEnd = 360), With<RandomStartScale>(), With<RandomizeRotation>(it => it.y = true), With<WaveDisplacement>(it => it.WaveHeight = 0.6f),
        With<LockPosition>(it => (it.Position, it.LockY, it.SceneObject.Add<Orbit>().Radius) = (new(0, 1.6f, 0), true, 1.2f)), With<OrientByVelocity>(it => it.SceneObject.Add<Orbit>().Speed = 4),
        With<NoiseTransform>(it => (it.YRotationNoise.Apply, it.YRotationNoise.MaxValue, it.XPositionNoise.Apply) = (true, 180, true)),
        With<RandomPositionInSphere>(it => (it.TargetTransform, it.SphereCenter, it.OnSphere) = (it.Transform, it.Transform.Parent, true)),
        Led<RandomTransform>(null, (it, other) => (it.PossibleTransforms, it.AnimatePosition, it.AnimateRotation, it.AnimationTime) = ([other], true, true, 2)),
        With<ScaleControl>(it => (it.TargetTransform, it.UniformScale) = (it.Transform, 1.6f)),
        ("Trail", Ribbon), ("StretchBoneChain", Chain), ("ThroneHologramController", Holograms), ("PerspectiveMorph", () => Morph()),
    ];

    /// <summary>
    /// Names the entry after the component's type and makes the arrow only when the function is
    /// called. The settings are applied after the component has been added to an active object; one
    /// that needs them on waking belongs in Led.
    /// </summary>
    private static (string, Func<SceneObject>) With<T>(Action<T>? set = null) where T : Component => (typeof(T).Name, () =>
    {
        var (place, it) = (new SceneObject("Place"), Arrow());
        it.Transform.SetParent(place.Transform, false);
        it.Transform.LocalPosition = new(0, 1, 0);
        set?.Invoke(it.Add<T>());
        // Does not add a second component: when set is null, the ?. above skips its argument too,
        // and so the Add within it.
        if (set == null) it.Add<T>();
        return place;
    });

    /// <summary>Shows a component that follows a circling object.</summary>
    private static (string, Func<SceneObject>) Led<T>(Action<T>? set, Action<T, Transform>? lead = null) where T : Component => (typeof(T).Name, () =>
    {
        var place = new SceneObject("Place");
        var (it, other) = (Arrow(), Arrow());
        foreach (var part in (ReadOnlySpan<SceneObject>)[it, other]) part.Transform.SetParent(place.Transform, false);
        (it.Transform.LocalPosition, other.Transform.LocalPosition, other.Transform.LocalScale) = (new(0, 1, 0), new(0, 1.4f, 0), new(0.5f));
        // The leader is half as large, to tell it from the arrow that carries the component, and
        // its circling gives that arrow something to react to.
        other.Add<Orbit>().Radius = 1.4f;
        // Without a lead the component is given no target, so its arrow hangs on the circling one
        // and is carried along. OrientByMovement is shown this way, as it needs to be moved
        // itself.
        if (lead == null) it.Transform.SetParent(other.Transform, false);
        // The component looks for its leader as soon as it is awake, so it is set up before.
        it.SetActive(false);
        var component = it.Add<T>();
        set?.Invoke(component);
        lead?.Invoke(component, other.Transform);
        it.SetActive(true);
        return place;
    });

    /// <summary>
    /// Makes a new object each time around the shared mesh. The gold head points along Z and the
    /// violet limb along Y, so both turning and tilting can be seen.
    /// </summary>
    internal static SceneObject Arrow()
    {
        if (_arrow == null)
        {
            var s = new Solid();
            s.Limb(new(Palette.Cyan, 0.2f), new(0, 0, -0.8f), new(0, 0, 0.2f), 0.14f, 0.14f, 6);
            // The loft grows along Y, so it is pitched by 90 degrees to lie along Z, from 0.3 to
            // 1. The using ends that placement before the violet limb is made.
            using (s.At(new(0, 0, 0.3f), pitch: 90)) s.Loft(new(Palette.Gold, 0.2f), 6, new(0, 0.38f, 0.38f), new(0.7f, 0.03f, 0.03f));
            s.Limb(new(Palette.Violet, 0.2f), default, new(0, 0.6f, 0), 0.09f, 0.09f, 6);
            _arrow = s.Bake("Arrow", ownShade: _ => 1);
        }
        var it = new SceneObject("Arrow", typeof(MeshFilter), typeof(MeshRenderer));
        (it.Get<MeshFilter>()!.SharedMesh, it.Get<MeshRenderer>()!.SharedMaterial) = (_arrow, Materials.Unit);
        return it;
    }

    private static SceneObject Ribbon()
    {
        var (place, it) = (new SceneObject("Place"), Arrow());
        it.Transform.SetParent(place.Transform, false);
        it.Transform.LocalPosition = new(0, 1, 0);
        (it.Add<Orbit>().Speed, it.Get<Orbit>()!.Radius) = (4, 1.3f);
        var trail = it.Add<Trail>();
        (trail.material, trail.emitDuration, trail.lifeTime, trail.widths, trail.colors) = (Materials.Mark, 0, 0.8f, [0.9f, 0.1f], [Palette.Gold, Palette.Violet.WithAlpha(0)]);
        return place;
    }

    private static SceneObject Chain()
    {
        var place = new SceneObject("Place");
        var chain = place.Add<StretchBoneChain>();
        for (var i = 0; i < 6; i++)
        {
            var bone = Arrow().Transform;
            // Only the first bone is made smaller, since the others inherit its scale through
            // their parents. Their steps of 1 thus become 0.5, and the bones stand at 0.2, 0.7,
            // 1.2 and so on up to 2.7.
            bone.LocalScale = new(i == 0 ? 0.5f : 1);
            // Each bone hangs on the one added before it, so Bones must be filled within the loop
            // and in order from the root.
            bone.SetParent(i == 0 ? place.Transform : chain.Bones[^1], false);
            bone.LocalPosition = new(0, i == 0 ? 0.2f : 1, 0);
            chain.Bones.Add(bone);
        }
        var goal = new SceneObject("Goal").Transform;
        goal.SetParent(place.Transform, false);
        goal.LocalPosition = new(0, 2.6f, 0);
        // The goal circles near the top of the chain, so the chain keeps being drawn to a new
        // side.
        goal.SceneObject.Add<Orbit>().Radius = 1.1f;
        (chain.TargetControl, chain.RestLength, chain.NoiseScale) = (goal, 3, 0.4f);
        return place;
    }

    private static SceneObject Holograms()
    {
        var place = new SceneObject("Place");
        var controller = place.Add<ThroneHologramController>();
        foreach (var model in new[] { MarkArt.Tile("Inspect"), Arrow(), StageArt.Podium(Palette.Violet) })
        {
            // All the variations stand on the same spot, as the controller is there to change
            // between them.
            model.Transform.SetParent(place.Transform, false);
            (model.Transform.LocalPosition, model.Transform.LocalScale) = (new(0, 1, 0), new(0.5f));
            var hologram = model.Add<ThroneHologram>();
            hologram._fadeControl = model.Add<MeshAlphaAnimation>();
            // The fade is given the renderers of its own model alone, so that each variation can
            // fade without the others.
            hologram._fadeControl.MeshRenderers.AddRange(model.GetInChildren<Renderer>());
            controller.HologramVariations.Add(hologram);
        }
        (controller.MinChangeTime, controller.MaxChangeTime) = (1, 2);
        return place;
    }

    private static SceneObject Morph()
    {
        var place = new SceneObject("Place");
        var it = Arrow();
        it.Transform.SetParent(place.Transform, false);
        var skin = it.Add<SkinnedMeshRenderer>();
        // Otherwise the plain mesh would be drawn together with the skinned one and hide its
        // change of shape.
        it.Get<MeshRenderer>()!.Enabled = false;
        (skin.Mesh, skin.SharedMaterial) = (EngineObject.Clone(_arrow!), Materials.Unit);
        // One vector for each vertex, in the order of the vertices. It points straight up by twice
        // the height, so a corner at 0.6 gets 1.2 and one at 0 stays put.
        skin.Mesh.Shapes.Add([.. _arrow!.Vertices.Select(corner => new Vector3(0, corner.Y * 2, 0))]);
        place.Add<PerspectiveMorph>().BlendByDistanceCurve = new((0, 0), (30, 100));
        return place;
    }
}
