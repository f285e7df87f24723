/*
 * Draws one small icon with an optional level number in its lower right corner, and hands taps to
 * a callback. Build creates the child objects once, and the public Show overloads each choose a
 * sprite and pass it to the private Show. That method overwrites the properties and the callback
 * together, so an icon that is shown again reports nothing from its earlier content. A tap runs
 * through HandleTap to the callback, which receives the icon itself and can read from its
 * properties what was tapped.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A small icon for one effect, for several effects with the same icon, or for the enhancement of a machine. Its owner handles the taps.</summary>
public sealed class KalnUnitInfoBarUnitEffectIcon : PoolableWidget
{
    public const float Size = 27;

    internal Image TraitImage = null!;
    internal SceneObject TraitLevelContainer = null!;
    internal TextLabel TraitLevelLabel = null!;
    internal SceneObject TooltipAnchor = null!;
    internal ConditionalPosition TooltipAnchorPosition = null!;
    private Action<KalnUnitInfoBarUnitEffectIcon>? _onTap;

    public EffectType UnitEffect { get; private set; }
    public AbilityType? SourceAbility { get; private set; }

    /// <summary>Null for anything but effects.</summary>
    public List<EntityId>? EffectIds { get; private set; }
    public ViewEffectType ViewEffectType { get; private set; }

    /// <summary>
    /// Wraps the single id in a list, so that a tap handler reads EffectIds the same way for one
    /// effect as for a group.
    /// </summary>
    public void Show(
        EffectType unitEffect, int? effectLevel, EntityId effectId, Action<KalnUnitInfoBarUnitEffectIcon>? onTap, AbilityType? sourceAbility = null) =>
        Show(KalnVisuals.UnitEffectSprite(unitEffect), onTap, unitEffect, sourceAbility, [effectId], effectLevel: effectLevel);

    /// <summary>
    /// Passes no level, so the number stays hidden for a group.
    /// </summary>
    public void Show(UnitEffectGroup group, Action<KalnUnitInfoBarUnitEffectIcon>? onTap, AbilityType? sourceAbility = null) =>
        Show(KalnVisuals.UnitEffectSprite(group.IconEffectType), onTap, group.IconEffectType, sourceAbility, group.EffectIds);

    public void Show(ViewEffectType viewEffect, Action<KalnUnitInfoBarUnitEffectIcon>? onTap) =>
        Show(KalnVisuals.UnitViewEffectSprite(viewEffect), onTap, viewEffect: viewEffect);

    /// <summary>
    /// Sets only the sprite and the callback: both effect types stay None and EffectIds stays null.
    /// </summary>
    public void Show(MachineOfWarEventEnhancementType enhancementType, Action<KalnUnitInfoBarUnitEffectIcon>? onTap) =>
        Show(KalnVisuals.MowEnhancementIcon(enhancementType), onTap);

    /// <summary>
    /// Reads the callback at the moment of the tap, so one registration on the button serves
    /// whichever callback the latest Show stored.
    /// </summary>
    public void HandleTap() => _onTap?.Invoke(this);

    protected override void Build()
    {
        this.Size(RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        TraitImage = Shape.New<Image>("TraitImage", "icon", this).Stretch();
        TraitLevelContainer = Shape.New<RectTransform>("TraitLevelContainer", "", this).Place(Align.LowerRight, 0, 0).Size(Size, Size / 2).SceneObject;
        TraitLevelLabel = Shape.New<TextLabel>("TraitLevelLabel", "caption", TraitLevelContainer).Stretch();
        TraitLevelLabel.Alignment = Align.LowerRight;
        TooltipAnchorPosition = Shape.New<ConditionalPosition>("TooltipAnchor", "", this).Place(Align.UpperCenter, 0, 0);
        TooltipAnchor = TooltipAnchorPosition.SceneObject;
    }

    private void Show(
        Sprite? sprite, Action<KalnUnitInfoBarUnitEffectIcon>? onTap, EffectType unitEffect = EffectType.None, AbilityType? sourceAbility = null,
        List<EntityId>? effectIds = null, ViewEffectType viewEffect = ViewEffectType.None, int? effectLevel = null)
    {
        (UnitEffect, SourceAbility, EffectIds, ViewEffectType, _onTap) = (unitEffect, sourceAbility, effectIds, viewEffect, onTap);
        TraitImage.Sprite = sprite;
        // The button is added with the first callback only. Without the check for an existing one,
        // each further Show would register HandleTap again.
        if (onTap != null && Get<Button>() == null) CatchTaps();
        // Only null hides the number; a level of 0 is shown as "0".
        TraitLevelContainer.SetActive(effectLevel != null);
        TraitLevelLabel.Text = effectLevel?.ToString() ?? "";
        TooltipAnchorPosition.UpdatePosition();
    }

    /// <summary>Most icons stand above units, where taps belong to the board.</summary>
    private void CatchTaps()
    {
        var button = SceneObject.Add<Button>();
        (button.Target = SceneObject.Add<HitArea>()).RaycastTarget = true;
        button.Clicked.Add(HandleTap);
    }
}
