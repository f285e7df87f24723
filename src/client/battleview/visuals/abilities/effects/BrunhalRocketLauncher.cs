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

    internal override void SetArt(Element element)
    {
        var isThreat = AbilityArt.IsThreat(EffectType);
        // White marks effects of the player's own side.
        (Effect, EnemyEffect) = (isThreat ? AbilityArt.OwnStrike : AbilityArt.LastingEffect("crosshair", Element.Steel, 1), AbilityArt.LastingEffect(isThreat ? "threat" : "crosshair", element, 1));
    }

    protected override SceneObject InstantiateEffect(TileView tile)
    {
        var isOwn = IsOfOwnSide;
        var effect = Place(isOwn ? Effect : EnemyEffect, tile);
        effect.Transform.Position += isOwn ? Offset : -Offset;
        return effect;
    }
}
