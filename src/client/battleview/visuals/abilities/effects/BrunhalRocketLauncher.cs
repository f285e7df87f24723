using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The mark has one look for friends and another one for enemies.</summary>
[Shows(EffectType.BrunhalRocketLauncher, EffectType.BrunhalRocketLauncher_PendingTarget, EffectType.BrunhalRocketLauncher_SpottedTarget)]
public sealed class BrunhalRocketLauncher_EffectVisuals : DefaultTileEffectVisuals
{
    public SceneObject EnemyEffect = null!;
    public Vector3 Offset;
    private bool _friendly;

    internal override void SetArt(Element element)
    {
        var mark = AbilityArt.IsThreat(EffectType) ? "threat" : "crosshair";
        // Blue marks effects of the player's own side.
        (Effect, EnemyEffect) = (AbilityArt.LastingEffect(mark, Element.Plasma, 1), AbilityArt.LastingEffect(mark, element, 1));
    }

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (Step.Tags.ContainsKey(TagKey.Effect_SourceId)) _friendly = Query.PlayerIdOfHumanOnThisDevice() == Query.GetCurrentPlayerEntityId();
        yield return base.ReceiveEffectInternal();
    }

    protected override SceneObject InstantiateEffect(TileView tile)
    {
        var effect = Place(_friendly ? Effect : EnemyEffect, tile);
        effect.Transform.Position += _friendly ? Offset : -Offset;
        return effect;
    }
}
