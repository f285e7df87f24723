/*
 * Styles the effects that lie on tiles. Each class passes an element and a name to
 * StyledEffectVisuals, which is enough for those without a body. Broken ice and the firestorm also
 * override what happens when the effect comes or goes, mostly adding to the inherited steps.
 */
#nullable disable annotations // tiles may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What lies on the ground

public sealed class ContaminatedVisuals() : StyledEffectVisuals(Element.Toxic, "");
public sealed class DarknessVisuals() : StyledEffectVisuals(Element.Psychic, "");
public sealed class FireVisuals() : StyledEffectVisuals(Element.Fire, "");
public sealed class IceVisuals() : StyledEffectVisuals(Element.Cold, "");
public sealed class SpiderWebVisuals() : StyledEffectVisuals(Element.Steel, "web");
public sealed class VinesVisuals() : StyledEffectVisuals(Element.Nature, "leaf");
[Shows(EffectType.TheWildHost_Tile)]
public sealed class TheWildHost_EffectVisuals() : StyledEffectVisuals(Element.Nature, "wings");

/// <summary>The ice gives way to the water below, until it has closed again.</summary>
[Shows(EffectType.BrokenIceBlocker)]
public sealed class BrokenIceVisuals() : StyledEffectVisuals(Element.Cold, "")
{
    /// <summary>
    /// Looked up anew at each access. It is null if the tile, its add-on or the component is
    /// missing.
    /// </summary>
    private IceTileEffect Ice => TargetTile?.GetAddOn(TileAddOnType.BrokenIce)?.Get<IceTileEffect>();

    protected override IEnumerator ReceiveEffectInternal()
    {
        this.ShowAt(TargetTile, "burst", Element);
        if (Ice is not { } ice) return base.ReceiveEffectInternal();
        ice.Melt();
        // Melting replaces the inherited visuals, so an empty enumerator is returned that ends at
        // once. Only a tile without this ice uses the base.
        return Enumerable.Empty<object>().GetEnumerator();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // The water stays open as long as another effect remains.
        if (!HasAnotherEffect) Ice?.Freeze();
        return base.LoseEffectInternal();
    }
}

/// <summary>Circle by circle it goes out with a last flash, which burns whoever stands there.</summary>
[Shows(EffectType.ZavrithsFirestormFirstCircle, EffectType.ZavrithsFirestormSecondCircle, EffectType.ZavrithsFirestormThirdCircle)]
public sealed class ZavrithsFirestorm_EffectVisuals() : StyledEffectVisuals(Element.Psychic, "")
{
    protected override IEnumerator LoseEffectInternal()
    {
        this.ShowAt(TargetTile, "burst", Element);
        if (TargetTile != null) Utils.Effects.Camera.PlayMinorCameraShake();
        return base.LoseEffectInternal();
    }
}
