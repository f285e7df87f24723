/*
 * Draws an ability's icon with a rarity frame, a level plate, a lock and an improvement dot. Build
 * creates these parts once, and the public Show methods all pass through the private Show, which
 * resets the look and both callbacks. What differs between the states, such as the level or the
 * dot, is therefore set after that call. The widget is pooled, so ReturnToPool clears the dot
 * before it is used again.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The icon of an ability in the colour of its rarity, with its level or the reason why it is locked.</summary>
public sealed partial class AbilityWidget : PoolableWidget
{
    private static readonly Color _greyedOutColor = new(0.5f, 0.5f, 0.5f);

    private Image _rarityFrame = null!, _image = null!;
    private TextLabel _levelText = null!;
    private SceneObject _levelContainer = null!, _lockedContainer = null!;
    private ImprovementWidget _improvementWidget = null!;
    private Action<SceneObject>? _onClicked, _onRested;

    public SceneObject TooltipAnchor => SceneObject;

    /// <summary>
    /// A null level hides the plate. The plate is set after the shared Show, which switches it off.
    /// </summary>
    public void ShowUnlocked(string? abilityId, bool isActiveAbility, Level? level, UnitRarity? rarity, Action<SceneObject>? onClicked, bool isReleased)
    {
        Show(abilityId, isActiveAbility, rarity, onClicked, isReleased, Color.White, isLocked: false);
        _levelContainer.SetActive(level != null);
        _levelText.Text = $"{level?.GetValue()}";
    }

    public void ShowUnlocked(string? abilityId, bool isActiveAbility, UnitRarity? rarity, Action<SceneObject> onClicked, bool isReleased) =>
        ShowUnlocked(abilityId, isActiveAbility, null, rarity, onClicked, isReleased);

    /// <summary>
    /// Locked and disabled abilities are both grey and lose the dot, but only a locked one shows
    /// the lock.
    /// </summary>
    public void ShowLocked(string? abilityId, bool isActiveAbility, UnitRarity? rarity, Action<SceneObject>? onClicked, bool isReleased)
    {
        Show(abilityId, isActiveAbility, rarity, onClicked, isReleased, _greyedOutColor, isLocked: true);
        RemoveImprovementWidget();
    }

    public void ShowDisabled(string abilityId, bool isActiveAbility, UnitRarity? rarity, Action<SceneObject> onClicked, bool isReleased)
    {
        Show(abilityId, isActiveAbility, rarity, onClicked, isReleased, _greyedOutColor, isLocked: false);
        RemoveImprovementWidget();
    }

    /// <summary>Updates the dot that tells whether the ability can be improved.</summary>
    public void RefreshImprovementWidget(string unitId, bool isPrimaryAbility)
    {
        // Without a player the state is None. The function keeps the given unit and ability until
        // it is replaced or removed.
        _improvementWidget.OnUpdateGreenDot = () => Player?.ImprovementCalculator.GetForUnitAbility(unitId, isPrimaryAbility) ?? ImprovementState.None;
        _improvementWidget.UpdateState();
    }

    public void RemoveImprovementWidget()
    {
        _improvementWidget.OnUpdateGreenDot = null;
        _improvementWidget.Hide();
    }

    /// <summary>Shows an explanation when a mouse rests on the ability, for places where a tap does something else. It holds until another ability is shown.</summary>
    public void TellAtRest(Action<SceneObject> show) => _onRested = show;

    public void OnClicked() => _onClicked?.Invoke(TooltipAnchor);

    /// <summary>
    /// Dropping the function here keeps the next user of the widget from showing the dot of the
    /// former unit.
    /// </summary>
    public override void ReturnToPool()
    {
        RemoveImprovementWidget();
        base.ReturnToPool();
    }

    protected override void Build()
    {
        // All parts are sized from the height, so it must be set before Build. A height of 100
        // gives an icon of 76, a lock of 40 and a plate of 42 by 38.
        var size = RectTransform.SizeDelta.Y;
        _rarityFrame = Shape.New<Image>("Frame", "tile.common", this).Stretch();
        _image = Sign("help", "white", this, Align.MiddleCenter, 0, 0, size * 0.76f);
        _lockedContainer = Sign("lock", "text", this, Align.MiddleCenter, 0, 0, size * 0.4f).SceneObject;
        var level = Panel("plate", this, Align.LowerRight, 6, -6, size * 0.42f, size * 0.38f);
        (_levelContainer, _levelText) = (level.SceneObject, Text("", "number.center", level, Align.MiddleCenter, 0, 0, size * 0.4f, size * 0.3f, Align.MiddleCenter));
        _improvementWidget = ImprovementWidget.SetUp(this, null, showNumber: false);
        RemoveImprovementWidget();
        // Wired once; the callbacks are looked up at the moment of the tap or rest, so later Show
        // calls need no new wiring.
        this.Tap(OnClicked).TellAtRest(() => _onRested?.Invoke(TooltipAnchor));
    }

    private void Show(string? abilityId, bool isActiveAbility, UnitRarity? rarity, Action<SceneObject>? onClicked, bool isReleased, Color tint, bool isLocked)
    {
        // Resting does the same as tapping by default. TellAtRest must therefore be called after a
        // Show method, which would otherwise overwrite it.
        _onClicked = _onRested = onClicked;
        // An unreleased ability or an empty id gets the unknown icon.
        _image.Sprite = isReleased && !string.IsNullOrEmpty(abilityId) ? KalnVisuals.AbilitySprite(abilityId, isActiveAbility) : KalnVisuals.GeneralUnknownSprite();
        // A missing rarity counts as Common, which gives the frame name "tile.common".
        _rarityFrame.Frame("tile." + $"{rarity ?? UnitRarity.Common}".ToLowerInvariant(), KalnVisuals.UnitRarityAbilityFrameSprite((rarity ?? UnitRarity.Common).ToRarity()));
        (_image.Color, _rarityFrame.Color) = (tint, tint);
        // Any tint other than white also turns the icon grey through the material.
        _image.Material = tint == Color.White ? null : KalnVisuals.GetUIGreyScaleMaterial();
        _levelContainer.SetActive(false);
        _lockedContainer.SetActive(isLocked);
    }
}
