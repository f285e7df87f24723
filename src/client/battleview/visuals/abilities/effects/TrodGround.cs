/*
 * Lays an overlay with an optional sign on a tile, and raises dust at each unit that enters. Init
 * picks the sounds from Name and Element, so both have to be set before it runs. Activation builds
 * the overlay and deactivation fades it out, unless another effect still needs it; a filled
 * _overlay means that the ground is already shown.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Ground that shows and plays its effect on each unit that enters it.</summary>
/// <param name="share">The share of the tile that the symbol covers, so that the ground around it stays visible.</param>
public abstract class TrodGroundVisuals(float share = 0.6f) : ATileEffectVisualBase, IStyledVisuals
{
    private SceneObject? _overlay;
    [Setting] private string _name = "";
    [Setting] private Element _element;

    public string Name { get => _name; set => _name = value; }
    /// <summary>
    /// What SeenAs gives takes precedence; the stored element counts when it gives none.
    /// </summary>
    public Element Element { get => SeenAs?.Element ?? _element; set => _element = value; }

    public override void Init(
        IKalnGameViews views, IVisualBattleQuery query, Effects effects, IFlyoutManager flyoutManager, Behaviour routineStarter, EntityId targetEntity,
        IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IStateMachineActions stateMachineActions)
    {
        // Creation and entering share one sound, leaving and removal the other.
        var (own, close) = (AbilityArt.Sound(Name, Element, strikes: false), AbilityArt.Sound("close"));
        SoundEffects = new([
            new(SFX_TILE_EFFECT_CREATED, own), new(SFX_TILE_EFFECT_UNIT_ENTER, own), new(SFX_TILE_EFFECT_UNIT_EXIT, close), new(SFX_TILE_EFFECT_REMOVED, close),
        ]);
        base.Init(views, query, effects, flyoutManager, routineStarter, targetEntity, stepHandlerFactory, groupHandlerFactory, stateMachineActions);
    }

    protected override IEnumerator ActivateTileEffectInternal()
    {
        // Permanent effects of the land are part of the tile's model.
        if (_overlay != null || TargetTile == null || !AbilityArt.StaysOnGround(Step, EffectType)) yield break;
        _overlay = InstantiateTileOverlay(AbilityArt.Overlays(Element).GetPrefab(TargetTile.IdWithVariation)!);
        // The bubbles of a puddle say enough.
        if (Element != Element.Toxic && SeenAs is { Thing: not "" and var thing } && _overlay != null && Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.Thing(thing, Element, Gesture.Stay), TargetTile)?.Transform is { } sign)
        {
            sign.SetParent(_overlay.Transform);
            sign.Rotation = BattleShape.ToPlayer;
            // Multiplies the scale that the sign has under its new parent: with a share of 0.6, a
            // scale of 1 becomes 0.6.
            sign.LocalScale *= share;
        }
        if (Element == Element.Fire && _overlay != null) TargetTile.CharPlants(_overlay);
        FadeInOverlay(_overlay);
    }

    protected override IEnumerator DeactivateTileEffectInternal()
    {
        if (HasAnotherEffect || _overlay is not { } gone) yield break;
        // Cleared before the fade is over, so that the ground can be activated again meanwhile and
        // gets a new overlay. The callback destroys the old one, which it holds in gone.
        _overlay = null;
        FadeOutOverlay(() => EngineObject.Destroy(gone));
    }

    protected override void StartAffectingUnitInternal(TileView tileTarget, UnitView unitTarget) => this.ShowAt(unitTarget, "dust", Element, 0.7f);
    protected override void StopAffectingUnitInternal(TileView? tileTarget, UnitView unitTarget) { }
}
