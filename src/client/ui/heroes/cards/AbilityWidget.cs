using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The sign of an ability before the colour of its rarity, with its level, or why it cannot be used yet.</summary>
public sealed partial class AbilityWidget : PoolableWidget
{
    private static readonly Color GreyedOutColor = new(0.5f, 0.5f, 0.5f);

    private Image RarityFrame = null!, Image = null!;
    private TextLabel LevelText = null!;
    private SceneObject LevelContainer = null!, LockedContainer = null!;
    private ImprovementWidget _improvementWidget = null!;
    private Action<SceneObject>? _onClicked, _onRested;

    public SceneObject TooltipAnchor => SceneObject;

    public void ShowUnlocked(string? abilityId, bool isActiveAbility, Level? level, UnitRarity? rarity, Action<SceneObject>? onClicked, bool isReleased)
    {
        Show(abilityId, isActiveAbility, rarity, onClicked, isReleased, Color.White, isLocked: false);
        LevelContainer.SetActive(level != null);
        LevelText.Text = $"{level?.GetValue()}";
    }

    public void ShowUnlocked(string? abilityId, bool isActiveAbility, UnitRarity? rarity, Action<SceneObject> onClicked, bool isReleased) =>
        ShowUnlocked(abilityId, isActiveAbility, null, rarity, onClicked, isReleased);

    public void ShowLocked(string? abilityId, bool isActiveAbility, UnitRarity? rarity, Action<SceneObject>? onClicked, bool isReleased)
    {
        Show(abilityId, isActiveAbility, rarity, onClicked, isReleased, GreyedOutColor, isLocked: true);
        RemoveImprovementWidget();
    }

    public void ShowDisabled(string abilityId, bool isActiveAbility, UnitRarity? rarity, Action<SceneObject> onClicked, bool isReleased)
    {
        Show(abilityId, isActiveAbility, rarity, onClicked, isReleased, GreyedOutColor, isLocked: false);
        RemoveImprovementWidget();
    }

    /// <summary>Tells whether the ability can become better now.</summary>
    public void RefreshImprovementWidget(string unitId, bool isPrimaryAbility)
    {
        _improvementWidget.OnUpdateGreenDot = () => Player?.ImprovementCalculator.GetForUnitAbility(unitId, isPrimaryAbility) ?? ImprovementState.None;
        _improvementWidget.UpdateState();
    }

    public void RemoveImprovementWidget()
    {
        _improvementWidget.OnUpdateGreenDot = null;
        _improvementWidget.Hide();
    }

    /// <summary>For abilities that do more than explain themselves when they are tapped; until the next one is shown.</summary>
    public void TellAtRest(Action<SceneObject> show) => _onRested = show;

    public void OnClicked() => _onClicked?.Invoke(TooltipAnchor);

    public override void ReturnToPool()
    {
        RemoveImprovementWidget();
        base.ReturnToPool();
    }

    protected override void Build()
    {
        var size = RectTransform.SizeDelta.Y;
        RarityFrame = Shape.New<Image>("Frame", "tile.common", this).Stretch();
        Image = Sign("help", "white", this, Align.MiddleCenter, 0, 0, size * 0.76f);
        LockedContainer = Sign("lock", "text", this, Align.MiddleCenter, 0, 0, size * 0.4f).SceneObject;
        var level = Panel("plate", this, Align.LowerRight, 6, -6, size * 0.42f, size * 0.38f);
        (LevelContainer, LevelText) = (level.SceneObject, Text("", "number.center", level, Align.MiddleCenter, 0, 0, size * 0.4f, size * 0.3f, Align.MiddleCenter));
        _improvementWidget = ImprovementWidget.SetUp(this, null, showNumber: false);
        RemoveImprovementWidget();
        this.Tap(OnClicked).TellAtRest(() => _onRested?.Invoke(TooltipAnchor));
    }

    private void Show(string? abilityId, bool isActiveAbility, UnitRarity? rarity, Action<SceneObject>? onClicked, bool isReleased, Color tint, bool isLocked)
    {
        _onClicked = _onRested = onClicked;
        Image.Sprite = isReleased && !string.IsNullOrEmpty(abilityId)
            ? IconArt.Get(isActiveAbility ? "active" : "passive", KalnLocalization.Abilities.CorrectAbilityId(abilityId)) : KalnVisuals.GeneralUnknownSprite();
        RarityFrame.Style("tile." + $"{rarity ?? UnitRarity.Common}".ToLowerInvariant());
        (Image.Color, RarityFrame.Color) = (tint, tint);
        LevelContainer.SetActive(false);
        LockedContainer.SetActive(isLocked);
    }
}
