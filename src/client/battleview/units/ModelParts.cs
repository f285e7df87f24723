using Art;
using Engine;

namespace KalnClient;

/// <summary>A unit's model, which is loaded on first use, and again after it was unloaded.</summary>
public sealed class AssetBundleBattleReference(Func<SceneObject?> loader)
{
    private SceneObject? _prefab;

    public SceneObject? GetPrefab() => _prefab == null ? _prefab = loader() : _prefab;
}

/// <summary>Names effects that are prepared when the model is loaded.</summary>
public sealed class EffectsPreloader : Behaviour
{
    public List<EffectPrewarm> EffectsToPrewarm = [];
}

public sealed class EffectPrewarm
{
    public SceneObject? EffectPrefab;
    public int Amount;
}

/// <summary>Names the animator of a model whose root has none.</summary>
public sealed class AnimatorReference : Behaviour
{
    public Animator? Animator;
}

/// <summary>Names the part of a model that is visible and animated, if this isn't the whole model.</summary>
public sealed class UnitProxyReference : Behaviour
{
    public SceneObject? UnitProxyObject;

    /// <summary>Whether the shown variation of the model is used as this part.</summary>
    public bool GetProxyFromVariationComponent;
}

/// <summary>Arranges a group of objects again when some are lost. With n objects left, they take the places of the n-th formation.</summary>
public sealed class AnimatedPositions : Behaviour
{
    public List<SceneObject> elements = [];
    public List<AnimatedPositionsTransform> elementTargetPositions = [];

    /// <summary>The share of the remaining way that an object moves in each frame.</summary>
    public float lerpInterpolationSteps = 0.1f;
    private readonly List<SceneObject> _affectedUnits = new(10);

    protected override void OnFrame()
    {
        _affectedUnits.Clear();
        foreach (var element in elements)
        {
            if (element is { ActiveSelf: true } && element != null) _affectedUnits.Add(element);
        }
        var count = _affectedUnits.Count;
        if (count == 0 || elementTargetPositions.Count < count || elementTargetPositions[count - 1].TargetTransforms is not { } formation || formation.Count != count) return;
        for (var i = 0; i < count; i++)
        {
            var place = _affectedUnits[i].Transform;
            place.Position = Vector3.Lerp(place.Position, formation[i].Position, Math.Clamp(lerpInterpolationSteps, 0, 1));
        }
    }
}

public sealed class AnimatedPositionsTransform
{
    [Setting] public List<Transform> TargetTransforms = [];
}

/// <summary>Names the mesh of a model for visuals that change it.</summary>
public sealed class SkinnedMeshRendererReference : Behaviour
{
    public SkinnedMeshRenderer? Renderer;
}

/// <summary>The materials that belong to the model of a tile.</summary>
public sealed class TileViewDefinition : Behaviour
{
    public Material? PlayerUnitSelected, EnemyUnitSelected, AvailableMove, Target;
    public SceneObject? TileLockedIndicatorPrefab;
}

public enum UnitViewPivotPoint
{
    Base = 0,
    WeaponTip = 1,
    Head = 2,
    Chest = 3,
    WeaponTip2 = 4,
    WeaponTip3 = 5,
    WeaponTip4 = 6,
    WeaponTip5 = 7,
    WeaponTip6 = 8,
    WeaponTip7 = 9,
}

/// <summary>The points of a model at which effects appear.</summary>
public sealed class UnitViewPivotPoints : Behaviour
{
    public const string BASE_NAME = "Base", WEAPON_TIP_NAME = "WeaponTip", WEAPON_TIP2_NAME = "WeaponTip2", WEAPON_TIP3_NAME = "WeaponTip3",
        WEAPON_TIP4_NAME = "WeaponTip4", WEAPON_TIP5_NAME = "WeaponTip5", WEAPON_TIP6_NAME = "WeaponTip6", WEAPON_TIP7_NAME = "WeaponTip7",
        HEAD_NAME = "Head", CHEST_NAME = "Chest";

    public Transform? Base, WeaponTip, WeaponTip2, WeaponTip3, WeaponTip4, WeaponTip5, WeaponTip6, WeaponTip7, Head, Chest;

    /// <param name="useFallback">Whether the base is used instead of a missing point.</param>
    public Transform? GetPivotPoint(UnitViewPivotPoint pivotPoint, bool useFallback = true)
    {
        var point = pivotPoint switch
        {
            UnitViewPivotPoint.Base => Base,
            UnitViewPivotPoint.WeaponTip => WeaponTip,
            UnitViewPivotPoint.Head => Head,
            UnitViewPivotPoint.Chest => Chest,
            UnitViewPivotPoint.WeaponTip2 => WeaponTip2,
            UnitViewPivotPoint.WeaponTip3 => WeaponTip3,
            UnitViewPivotPoint.WeaponTip4 => WeaponTip4,
            UnitViewPivotPoint.WeaponTip5 => WeaponTip5,
            UnitViewPivotPoint.WeaponTip6 => WeaponTip6,
            UnitViewPivotPoint.WeaponTip7 => WeaponTip7,
            _ => null,
        };
        return point == null && useFallback ? Base : point;
    }

    /// <summary>Finds a point by its name. Unknown names stand for the first weapon tip.</summary>
    public Transform? GetPivotPoint(string pivotPointName) => GetPivotPoint(pivotPointName switch
    {
        BASE_NAME => UnitViewPivotPoint.Base,
        HEAD_NAME => UnitViewPivotPoint.Head,
        CHEST_NAME => UnitViewPivotPoint.Chest,
        WEAPON_TIP2_NAME => UnitViewPivotPoint.WeaponTip2,
        WEAPON_TIP3_NAME => UnitViewPivotPoint.WeaponTip3,
        WEAPON_TIP4_NAME => UnitViewPivotPoint.WeaponTip4,
        WEAPON_TIP5_NAME => UnitViewPivotPoint.WeaponTip5,
        WEAPON_TIP6_NAME => UnitViewPivotPoint.WeaponTip6,
        WEAPON_TIP7_NAME => UnitViewPivotPoint.WeaponTip7,
        _ => UnitViewPivotPoint.WeaponTip,
    });

    public void SetPivotPoint(UnitViewPivotPoint pivotPoint, Transform? point)
    {
        switch (pivotPoint)
        {
            case UnitViewPivotPoint.Base: Base = point; break;
            case UnitViewPivotPoint.WeaponTip: WeaponTip = point; break;
            case UnitViewPivotPoint.Head: Head = point; break;
            case UnitViewPivotPoint.Chest: Chest = point; break;
            case UnitViewPivotPoint.WeaponTip2: WeaponTip2 = point; break;
            case UnitViewPivotPoint.WeaponTip3: WeaponTip3 = point; break;
            case UnitViewPivotPoint.WeaponTip4: WeaponTip4 = point; break;
            case UnitViewPivotPoint.WeaponTip5: WeaponTip5 = point; break;
            case UnitViewPivotPoint.WeaponTip6: WeaponTip6 = point; break;
            case UnitViewPivotPoint.WeaponTip7: WeaponTip7 = point; break;
            default: Log.Write(LogKind.Warning, $"Trying to set unknown pivot point: {pivotPoint}"); break;
        }
    }
}

/// <summary>Finds the parts of a model by the names of its objects, for models that don't list them.</summary>
internal static class ModelParts
{
    private const float LongestMemberDelay = 0.25f;

    public static void Complete(SceneObject model)
    {
        if (model.Get<UnitViewPivotPoints>() == null) AddPivotPoints(model);
        if (model.Get<UnitVisualElements>() == null) AddVisualElements(model, model, OwnRenderers(model));
        if (model.Get<UnitTimelines>() == null) AddTimelines(model);
        if (model.Get<SkinnedMeshRendererReference>() == null) model.Add<SkinnedMeshRendererReference>().Renderer = model.GetInChildren<SkinnedMeshRenderer>(inactive: true).FirstOrDefault();
        if (model.Get<UnitMembersReference>() != null) return;
        List<UnitMemberReference> members = [];
        foreach (var child in model.Transform)
        {
            if (!child.SceneObject.Name.StartsWith("Member_", StringComparison.Ordinal)) continue;
            // A fade-in enables the object with the fader. It has its own object, because dead members would be shown again otherwise.
            var fader = new SceneObject("Fade");
            fader.Transform.SetParent(child, false);
            members.Add(new()
            {
                RootObject = child.SceneObject, Animator = child.SceneObject.Get<Animator>()!, AnimationTimeOffsetMax = LongestMemberDelay,
                Timelines = AddTimelines(child.SceneObject),
                VisualElements = AddVisualElements(child.SceneObject, fader, child.SceneObject.GetInChildren<Renderer>(inactive: true)),
            });
        }
        if (members.Count == 0) return;
        model.Add<UnitMembersReference>().PossibleMembers = [.. members];
        if (members.Count > 2) LetCloseRanks(model, members.ConvertAll(member => member.RootObject));
    }

    /// <summary>The members stand in pairs beside the first one. If one of a pair is lost, the other moves to the middle.</summary>
    private static void LetCloseRanks(SceneObject model, List<SceneObject> members)
    {
        var ranks = model.Add<AnimatedPositions>();
        ranks.elements = members;
        for (var left = 1; left <= members.Count; left++)
        {
            AnimatedPositionsTransform formation = new();
            for (var i = 0; i < left; i++)
            {
                var place = new SceneObject("Place").Transform;
                place.SetParent(model.Transform, false);
                var at = members[i].Transform.LocalPosition;
                place.LocalPosition = i > 0 && i == left - 1 && left % 2 == 1 && left < members.Count ? at with { X = 0 } : at;
                formation.TargetTransforms.Add(place);
            }
            ranks.elementTargetPositions.Add(formation);
        }
    }

    private static void AddPivotPoints(SceneObject model)
    {
        var points = model.Add<UnitViewPivotPoints>();
        points.Base = model.Transform.Find(UnitViewPivotPoints.BASE_NAME) ?? model.Transform;
        foreach (var point in Enum.GetValues<UnitViewPivotPoint>().Skip(1)) points.SetPivotPoint(point, Find(points.Base, point.ToString()));

        static Transform? Find(Transform at, string name)
        {
            foreach (var child in at)
            {
                if (child.SceneObject.Name == name) return child;
                if (Find(child, name) is { } found) return found;
            }
            return null;
        }
    }

    /// <summary>Adds the timelines, which animate the arrival of the unit.</summary>
    private static UnitTimelines? AddTimelines(SceneObject body)
    {
        if (body.Get<Animator>() is not { } animator) return null;
        var player = new SceneObject("Arrival").Add<TimelinePlayer>();
        player.Transform.SetParent(body.Transform, false);
        ArrivalTrack track = new();
        player.Timeline = new() { Duration = 0.1 };
        player.Timeline.Tracks.Add(track);
        player.SetBinding(track, animator);
        var timelines = body.Add<UnitTimelines>();
        timelines.Timelines = [new() { Type = UnitTimelines.Type.Added, Timeline = player }];
        return timelines;
    }

    private sealed class ArrivalTrack : Track
    {
        private static readonly int _appear = Animator.Hash("Appear");

        public override void Evaluate(TimelinePlayer player, object? binding, double time)
        {
            if (binding is Animator animator && player.PreviousTime == 0) animator.Trigger(_appear);
        }
    }

    private static UnitVisualElements AddVisualElements(SceneObject body, SceneObject fader, Renderer[] renderers)
    {
        var elements = body.Add<UnitVisualElements>();
        if (body.Get<UnitRig>()?.Turret is { } turret) elements.SubObjects.Add(new() { Id = "Turret", SceneObject = turret.SceneObject });
        elements.FadeEffect = fader.Add<MeshAlphaAnimation>();
        elements.FadeEffect.InitWithRenderers(renderers);
        // Ghosts are always a little transparent.
        elements.FadeEffect.InitAlpha = renderers.OfType<SkinnedMeshRenderer>().FirstOrDefault()?.SharedMaterial?.Get<float>(Shader.Id("_Alpha")) ?? 1;
        return elements;
    }

    /// <summary>The renderers of the model without those of the other members.</summary>
    private static Renderer[] OwnRenderers(SceneObject model) =>
        [.. model.Transform.Where(child => !child.SceneObject.Name.StartsWith("Member_", StringComparison.Ordinal))
            .SelectMany(child => child.SceneObject.GetInChildren<Renderer>(inactive: true))];
}
