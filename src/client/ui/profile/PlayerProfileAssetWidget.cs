/*
 * Draws one profile decoration as a tile with a coloured light, a sign and marks for its state.
 * Build makes the parts and wires the taps to two fields, and Show fills both for one decoration,
 * so a pooled tile can be shown again with another. The selected, current and new marks can also
 * be changed alone, without a full Show.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A decoration for the profile: a theme for the hall, or a banner.</summary>
public sealed class PlayerProfileAssetWidget : PoolableWidget
{
    private SceneObject _selectedIcon = null!, _currentIcon = null!, _lockedIcon = null!, _newDot = null!, _cheatsContainer = null!;
    private Image _light = null!, _sign = null!;
    private Action? _onTapped, _onCheatUnlockTapped;

    /// <param name="onCheatUnlock">Unlocks the decoration for developers; null when that is not possible.</param>
    public void Show(
        PlayerProfileAssetConfigDto asset, bool isSelected, bool isCurrent, bool isLocked, bool isNew, Action<PlayerProfileAssetConfigDto> onClick, Action<PlayerProfileAssetConfigDto>? onCheatUnlock)
    {
        (_onTapped, _onCheatUnlockTapped) = (() => onClick(asset), () => onCheatUnlock?.Invoke(asset));
        // Needs both a lock and a callback, so the button is hidden for decorations that are
        // already unlocked.
        _cheatsContainer.SetActive(isLocked && onCheatUnlock != null);
        var isTheme = asset.type == PlayerProfileAssetType.Theme;
        // Null for a theme, and also for a decoration without a known banner. The light then falls
        // back to the "line" colour and the sign to "minus".
        var banner = isTheme ? null : ProfileLooks.Banner(asset.id);
        var color = isTheme ? ProfileLooks.Hall(asset).Shine : banner is { } look ? Theme.Color(look.Color) : Theme.Color("line");
        _light.Color = color.WithAlpha(isLocked ? 0.25f : 0.8f);
        // The unknown sprite is tested first and wins over both kinds. A known theme without its
        // own sign gets the home icon.
        _sign.Sprite = !ProfileLooks.Has(asset) ? KalnVisuals.GeneralUnknownSprite()
            : isTheme ? ProfileLooks.Sign(asset) ?? Theme.Icon("home") : Theme.Icon(banner is { } own ? own.Sign : "minus");
        _sign.Color = isLocked ? Theme.Color("muted/60") : Color.White;
        SetSelected(isSelected);
        SetCurrent(isCurrent);
        _lockedIcon.SetActive(isLocked);
        _newDot.SetActive(isNew);
    }

    public void SetSelected(bool isSelected) => _selectedIcon.SetActive(isSelected);

    /// <summary>
    /// Only hides the dot; it records nothing, so a later Show with isNew true brings it back.
    /// </summary>
    public void MarkAsSeen() => _newDot.SetActive(false);

    /// <summary>Marks the decoration that the player uses now, whichever is selected.</summary>
    public void SetCurrent(bool isCurrent) => _currentIcon.SetActive(isCurrent);

    protected override void Build()
    {
        var ground = Shape.New<Image>("Ground", "slot", this).Stretch();
        _light = Shade("down", "own", ground, 5, 5, 5, 5);
        _sign = Sign("home", "white", ground, Align.MiddleCenter, 0, 0, 74);
        _selectedIcon = Shape.New<Image>("Chosen", "frame.highlight", this).Stretch(-5, -5, -5, -5).SceneObject;
        _currentIcon = Tick(this, Align.LowerRight, 6, -6).SceneObject;
        _lockedIcon = Sign("lock", "text", this, Align.UpperRight, -8, -8, 38).SceneObject;
        _newDot = Dot(this, "!", x: 6, y: 6).SceneObject;
        // The field is read at the tap, so the handler set here once follows the latest Show.
        this.Tap(() => _onTapped?.Invoke());
        _cheatsContainer = PlayerAvatarWidget.CheatButton(this, Align.LowerLeft, 0, () => _onCheatUnlockTapped?.Invoke()).SceneObject;
    }
}
