using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A small icon for one effect, for several effects with the same icon, or for the enhancement of a machine. Its owner handles the taps.</summary>
public sealed class KalnUnitInfoBarUnitEffectIcon : PoolableWidget
{
    [FromView] internal Image TraitImage = null!;
    [FromView] internal SceneObject TraitLevelContainer = null!;
    [FromView] internal TextLabel TraitLevelLabel = null!;
    [FromView] internal SceneObject TooltipAnchor = null!;
    [FromView] internal ConditionalPosition TooltipAnchorPosition = null!;
    private Action<KalnUnitInfoBarUnitEffectIcon>? _onTap;

    public EffectType UnitEffect { get; private set; }
    public AbilityType? SourceAbility { get; private set; }

    /// <summary>Null for anything but effects.</summary>
    public List<EntityId>? EffectIds { get; private set; }
    public ViewEffectType ViewEffectType { get; private set; }

    public void Show(
        EffectType unitEffect, int? effectLevel, EntityId effectId, Action<KalnUnitInfoBarUnitEffectIcon>? onTap, AbilityType? sourceAbility = null) =>
        Show(KalnVisuals.UnitEffectSprite(unitEffect), onTap, unitEffect, sourceAbility, [effectId], effectLevel: effectLevel);

    public void Show(UnitEffectGroup group, Action<KalnUnitInfoBarUnitEffectIcon>? onTap, AbilityType? sourceAbility = null) =>
        Show(KalnVisuals.UnitEffectSprite(group.IconEffectType), onTap, group.IconEffectType, sourceAbility, group.EffectIds);

    public void Show(ViewEffectType viewEffect, Action<KalnUnitInfoBarUnitEffectIcon>? onTap) =>
        Show(KalnVisuals.UnitViewEffectSprite(viewEffect), onTap, viewEffect: viewEffect);

    public void Show(MachineOfWarEventEnhancementType enhancementType, Action<KalnUnitInfoBarUnitEffectIcon>? onTap) =>
        Show(KalnVisuals.MowEnhancementIcon(enhancementType), onTap);

    [OnTap]
    public void HandleTap() => _onTap?.Invoke(this);

    private void Show(
        Sprite? sprite, Action<KalnUnitInfoBarUnitEffectIcon>? onTap, EffectType unitEffect = EffectType.None, AbilityType? sourceAbility = null,
        List<EntityId>? effectIds = null, ViewEffectType viewEffect = ViewEffectType.None, int? effectLevel = null)
    {
        (UnitEffect, SourceAbility, EffectIds, ViewEffectType, _onTap) = (unitEffect, sourceAbility, effectIds, viewEffect, onTap);
        TraitImage.Sprite = sprite;
        TraitLevelContainer.SetActive(effectLevel != null);
        TraitLevelLabel.Text = effectLevel?.ToString() ?? "";
        TooltipAnchorPosition.UpdatePosition();
    }
}

/// <summary>A template of the icon that is small enough for the bars of a unit, where it cannot be tapped.</summary>
internal sealed class UnitBarEffectIconView : View<KalnUnitInfoBarUnitEffectIcon>
{
    public const string Name = "bars";
    public const float Size = 27;

    public override string Variant => Name;

    protected override void Build(KalnUnitInfoBarUnitEffectIcon it, Frame f)
    {
        foreach (var part in it.Transform.ToArray()) part.SceneObject.SetActive(false);
        if (it.Get<LayoutGroup>() is { } group) EngineObject.DestroyNow(group);
        if (it.Get<Image>() is { } card) card.Enabled = false;
        it.TraitImage.Under(it).Style("icon").Stretch();
        it.TraitImage.SceneObject.SetActive(true);
        it.Size(Size, Size);
    }
}
