using System.Collections;
using Engine.Views;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The mark has one look for friends and another one for enemies.</summary>
[Shows(EffectType.BrunhalRocketLauncher, EffectType.BrunhalRocketLauncher_PendingTarget, EffectType.BrunhalRocketLauncher_SpottedTarget)]
public sealed class BrunhalRocketLauncher_EffectVisuals : DefaultTileEffectVisuals
{
    [FromView] public SceneObject EnemyEffect = null!;
    [FromView] public Vector3 Offset;
    private bool _friendly;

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
