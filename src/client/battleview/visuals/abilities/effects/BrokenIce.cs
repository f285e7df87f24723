/*
 * Melts the ice of a tile when the effect arrives and freezes it when the last such effect goes.
 * Both look up the tile's ice add-on through Ice and play the same sound.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The ice breaks, and there is water until it closes again.</summary>
[Shows(EffectType.BrokenIceBlocker)]
public sealed class BrokenIceVisuals : StyledEffectVisuals
{
    /// <summary>
    /// Null if the tile, its add-on or the component is missing.
    /// </summary>
    private IceTileEffect? Ice => TargetTile?.GetAddOn(TileAddOnType.BrokenIce)?.Get<IceTileEffect>();

    protected override IEnumerator ReceiveEffectInternal()
    {
        this.ShowAt(TargetTile, "burst", Element);
        // Without an ice add-on the base visuals are played; with one, the melting replaces them.
        if (Ice is not { } ice) return base.ReceiveEffectInternal();
        ice.Melt();
        PlayIce();
        return Enumerable.Empty<object>().GetEnumerator();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // While another such effect remains, the water stays open.
        if (!HasAnotherEffect && Ice is { } ice)
        {
            ice.Freeze();
            PlayIce();
        }
        return base.LoseEffectInternal();
    }

    private void PlayIce() => Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(Name, Element, strikes: false));
}
