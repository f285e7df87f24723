using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows an object on the tile for each effect of this kind.</summary>
[Shows(EffectType.ValkyrieStrike_Effect, EffectType.EnvValkyrieStrike, EffectType.ValkyrieStrike_PendingTarget)]
public sealed class ValkyrieStrike_EffectVisuals : ATriggeredEffectVisualsBase
{
    private const string OfStrike = " for effectId ";

    public SceneObject Effect = null!;
    private readonly Dictionary<int, SceneObject> _effectInstances = [];

    internal override void SetArt(Element element) => Effect = AbilityArt.LastingEffect("threat", element, 1);

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (Effect == null || TargetTile == null || !Step.Tags.TryGetValue(TagKey.Effect_Id, out var id)) yield break;
        // The first object stands in the middle of the tile. Further ones are moved aside, so that all of them are visible.
        var place = TargetTile.Transform.Any(it => it.SceneObject.Name.Contains(OfStrike, StringComparison.Ordinal)) ? TargetTile.GetNextRandomPositionOnTile() : TargetTile.PositionWithOffset;
        var instance = Utils.Effects.Instantiate.InstantiateEffectAt(IsOfOwnSide ? AbilityArt.OwnStrike : Effect, place);
        instance.Transform.SetParent(TargetTile.Transform);
        instance.Name += $"{OfStrike}{id}";
        LeaveSignToUnit(instance, TargetTile);
        Utils.Effects.Fade.FadeIn(instance);
        _effectInstances[id] = instance;
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (Step.Tags.TryGetValue(TagKey.Effect_Id, out var id) && _effectInstances.Remove(id, out var instance)) Utils.Effects.Fade.FadeOutAndDestroy(instance);
        yield break;
    }
}
