/*
 * Shows effects that lie on tiles. Several of the types add nothing of their own and rely on
 * StyledEffectVisuals. TrodGroundVisuals manages an overlay on the tile and raises dust under
 * units that enter, while BrokenIceVisuals drives the tile's own ice instead.
 * ZavrithsFirestorm_EffectVisuals adds a burst and a camera shake when a circle ends.
 */
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What lies on the ground

[Shows(EffectType.Darkness)]
public sealed class DarknessVisuals : StyledEffectVisuals;
[Shows(EffectType.Ice)]
public sealed class IceVisuals() : TrodGroundVisuals("ice");
[Shows(EffectType.SpiderWeb)]
public sealed class SpiderWebVisuals() : TrodGroundVisuals("web");

/// <summary>Whoever steps upon it hears and sees what he has got into.</summary>
/// <param name="sound">Whose sound it has.</param>
public abstract class TrodGroundVisuals(string sound) : ATileEffectVisualBase, IStyledVisuals
{
    /// <summary>
    /// The overlay created here, or null while there is none. Activation creates one only when this
    /// is null, so repeated activation doesn't stack overlays.
    /// </summary>
    private SceneObject? _overlay;
    [FromView] private Element _element;

    public string Name { get; set; } = "";
    /// <summary>
    /// The element of SeenAs takes precedence over the assigned one, which is used only when SeenAs
    /// gives none.
    /// </summary>
    public Element Element { get => SeenAs?.Element ?? _element; set => _element = value; }

    public override void Init(
        IKalnGameViews views, IVisualBattleQuery query, Effects effects, IFlyoutManager flyoutManager, Behaviour routineStarter, EntityId targetEntity,
        IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IStateMachineActions stateMachineActions)
    {
        // Both sounds are set before the base class initializes, so they are in place when it does
        // its work.
        SoundCreated = SoundEnter = AbilityArt.Sound(sound, Element, strikes: false);
        base.Init(views, query, effects, flyoutManager, routineStarter, targetEntity, stepHandlerFactory, groupHandlerFactory, stateMachineActions);
    }

    protected override IEnumerator ActivateTileEffectInternal()
    {
        // What belongs to the land is part of the tile.
        if (_overlay != null || TargetTile == null || !AbilityArt.StaysOnGround(Step, EffectType)) yield break;
        _overlay = InstantiateTileOverlay(AbilityArt.Overlays(Element).GetPrefab(TargetTile.IdWithVariation)!);
        // A sign is added only if SeenAs names a thing. As a child of the overlay it moves and
        // disappears with it.
        if (SeenAs is { Thing: not "" and var thing } && _overlay != null && Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.Thing(thing, Element, Gesture.Stay), TargetTile)?.Transform is { } sign)
        {
            sign.SetParent(_overlay.Transform);
            // The rotation is set after the parent, so that the sign faces the player however the
            // overlay is turned.
            sign.Rotation = BattleShape.ToPlayer;
        }
        FadeInOverlay(_overlay);
    }

    protected override IEnumerator DeactivateTileEffectInternal()
    {
        // The overlay stays while another such effect remains on the tile.
        if (HasAnotherEffect || _overlay is not { } gone) yield break;
        // The field is cleared before the fade, so a new activation can create its own overlay
        // meanwhile. The callback destroys the old one through the local variable.
        _overlay = null;
        FadeOutOverlay(() => EngineObject.Destroy(gone));
    }

    protected override void StartAffectingUnitInternal(TileView tileTarget, UnitView unitTarget) => this.ShowAt(unitTarget, "dust", Element, 0.7f);
    protected override void StopAffectingUnitInternal(TileView? tileTarget, UnitView unitTarget) { }
}

/// <summary>The ice gives way to the water below, until it has closed again.</summary>
[Shows(EffectType.BrokenIceBlocker)]
public sealed class BrokenIceVisuals : StyledEffectVisuals
{
    /// <summary>
    /// Looked up on each use; null if the tile is missing or has no broken ice add-on.
    /// </summary>
    private IceTileEffect? Ice => TargetTile?.GetAddOn(TileAddOnType.BrokenIce)?.Get<IceTileEffect>();

    protected override IEnumerator ReceiveEffectInternal()
    {
        this.ShowAt(TargetTile, "burst", Element);
        // The inherited visuals are used only for a tile without its own ice. Otherwise the ice
        // melts and an empty routine is returned, which ends at once.
        if (Ice is not { } ice) return base.ReceiveEffectInternal();
        ice.Melt();
        return Enumerable.Empty<object>().GetEnumerator();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // The ice closes only when no other such effect still holds it open.
        if (!HasAnotherEffect) Ice?.Freeze();
        return base.LoseEffectInternal();
    }
}

/// <summary>Circle by circle it goes out with a last flash, which burns whoever stands there.</summary>
[Shows(EffectType.ZavrithsFirestormFirstCircle, EffectType.ZavrithsFirestormSecondCircle, EffectType.ZavrithsFirestormThirdCircle)]
public sealed class ZavrithsFirestorm_EffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator LoseEffectInternal()
    {
        this.ShowAt(TargetTile, "burst", Element);
        if (TargetTile != null) Utils.Effects.Camera.PlayMinorCameraShake();
        return base.LoseEffectInternal();
    }
}

[Shows(EffectType.Contaminated)]
public sealed class ContaminatedVisuals : StyledEffectVisuals;
[Shows(EffectType.Fire)]
public sealed class FireVisuals : StyledEffectVisuals;
[Shows(EffectType.Vines)]
public sealed class VinesVisuals : StyledEffectVisuals;
[Shows(EffectType.TheWildHost_Tile)]
public sealed class TheWildHost_EffectVisuals : StyledEffectVisuals;
