/*
 * Fills a pooled unit card from a unit model and passes taps on it to a callback. Load stores the
 * model and callback, clears what an earlier use left behind, then sets portrait, level, power,
 * stars and enhancement icons; LoadWithHealth runs Load first and adds the health bar and the dead
 * state. Markers, selection and looks start afresh with each Load, so callers set them afterwards.
 * The looks share one tint and one shade, so a later look replaces an earlier one. The health
 * preview works on its own bar, and its updates need the maximum that LoadHealthPreview stored.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public enum ButtonSoundGlobalConfigType { General = 0, Small = 1, Tooltip = 2 }

/// <summary>The card of a unit. Who loads it may then mark it.</summary>
public sealed partial class HeroWidget : PoolableWidget
{
    /// <summary>
    /// The default value has all three off, which gives the plain card.
    /// </summary>
    public readonly record struct Options(bool HideRank, bool ForceShowAsDead, bool ShowAsUnowned);

    internal const float StarSize = 30;

    [FromView(Optional = true)] internal Image Image = null!, Background = null!, SelectionMarkerImage = null!;
    [FromView(Optional = true)] internal SceneObject SelectionMarker = null!, DeadVisuals = null!, SpecialEventMarker = null!, SpecialCampaignMarker = null!, RemoveMarker = null!,
        GuildWarsMarker = null!, BorrowedMarker = null!, Shade = null!, TooltipAnchor = null!;
    [FromView(Optional = true)] internal TextLabel NameText = null!, LevelText = null!, PowerText = null!;
    [FromView(Optional = true)] internal SceneObject LevelContainer = null!, HealthBar = null!, HealthPreviewBar = null!;
    [FromView(Optional = true)] internal Image HealthFill = null!, HealthPreviewFill = null!;
    [FromView(Optional = true)] internal List<Image> Stars = null!;
    [FromView(Optional = true)] internal RectTransform MowEnhancementContainer = null!;
    [FromView(Optional = true)] internal Color SelectionDefaultColor;

    /// <summary>
    /// Holds the icons this widget cloned, so that the next ShowMowEnhancements can destroy them.
    /// </summary>
    private readonly List<KalnUnitInfoBarUnitEffectIcon> _enhancements = [];
    private Action<HeroWidget, IUnitModel>? _onTapped;
    private IUnitModel? _unitModel;
    /// <summary>
    /// Kept from LoadHealthPreview because UpdateHealthPreview receives only the remaining health.
    /// </summary>
    private int _previewMaximum;

    public IUnitModel? UnitModel => _unitModel;

    public void Load(
        IUnitModel unitModel, Action<HeroWidget, IUnitModel>? onHeroTapped, ButtonSoundGlobalConfigType buttonSoundType = ButtonSoundGlobalConfigType.Tooltip, Options options = default,
        List<MachineOfWarEventEnhancementType>? mowEnhancements = null)
    {
        (_unitModel, _onTapped) = (unitModel, onHeroTapped);
        // Must come before the steps below: it hides the borrowed marker and the dead visuals,
        // which the options may switch on again.
        ResetExtras();
        var rarity = unitModel.GetRarity() ?? UnitRarity.Common;
        Background.Style("tile." + rarity.ToString().ToLowerInvariant());
        // A null or empty VisualId falls back to the unit's Id.
        Image.Sprite = KalnVisuals.UnitRoundPortraitSprite(unitModel.VisualId is { Length: > 0 } visual ? visual : unitModel.Id);
        NameText.Text = HudTexts.UnitName(unitModel.Id);
        var level = unitModel.GetXp().CurrentLevel.GetValue();
        LevelContainer.SetActive(level > 0 && !options.HideRank);
        LevelText.Text = level.ToString();
        // Who only shows what it could be has none.
        PowerText.SceneObject.SetActive(unitModel.GetPower() > 1);
        PowerText.Text = unitModel.GetPower().ToString();
        // Capped at the number of star images the view has, so a higher star level shows them all.
        var stars = Math.Min(Stars.Count, unitModel.GetCurrentStarLevel());
        for (var i = 0; i < Stars.Count; i++)
        {
            Stars[i].SceneObject.SetActive(i < stars);
            // Centres the visible stars around zero: three stand at -30, 0 and 30, two at -15 and
            // 15.
            Stars[i].RectTransform.AnchoredPosition = new((i - (stars - 1) * 0.5f) * StarSize, 0);
        }
        SetBorrowedEffectVisibility(options.ShowAsUnowned);
        ShowMowEnhancements(mowEnhancements);
        // Nothing to do for false, as ResetExtras has already restored the living look.
        if (options.ForceShowAsDead) LoadDeath(true);
    }

    /// <inheritdoc cref="Load"/>
    public void LoadWithHealth(
        IUnitModel unitModel, int maxHealth, int remainingHealth, Action<HeroWidget, IUnitModel>? onHeroTapped,
        ButtonSoundGlobalConfigType buttonSoundType = ButtonSoundGlobalConfigType.Tooltip, Options options = default, List<MachineOfWarEventEnhancementType>? mowEnhancements = null)
    {
        Load(unitModel, onHeroTapped, buttonSoundType, options, mowEnhancements);
        HealthBar.SetActive(maxHealth > 0);
        Fill(HealthFill, remainingHealth, maxHealth);
        // Zero health counts as dead only if there is a maximum: 0 of 100 is dead, 0 of 0 is not
        // unless the options force it.
        LoadDeath(options.ForceShowAsDead || remainingHealth < 1 && maxHealth > 0);
    }

    /// <summary>What its health will be; the bar stays hidden for a unit without any.</summary>
    public void LoadHealthPreview(int maxHealth, int remainingHealth)
    {
        _previewMaximum = maxHealth;
        HealthPreviewBar.SetActive(maxHealth > 0);
        Fill(HealthPreviewFill, remainingHealth, maxHealth);
    }

    public void UpdateHealthPreview(int remainingHealth, bool animate)
    {
        var (fill, to) = (HealthPreviewFill.RectTransform, Share(remainingHealth, _previewMaximum));
        // The tween starts from wherever the fill stands now and takes half a second.
        if (animate) Tween.To(fill, () => fill.AnchorMax, value => fill.AnchorMax = value, new Vector2(to, 1), 0.5f, Ease.QuadOut);
        else fill.AnchorMax = new(to, 1);
    }

    public void HideHealthPreview() => HealthPreviewBar.SetActive(false);

    public void LoadDeath(bool isDead)
    {
        // Later look calls change only tint and shade; these visuals stay until LoadDeath or Load
        // sets them again.
        DeadVisuals.SetActive(isDead);
        SetAliveVisibility(!isDead);
    }

    // Looks: the last call wins
    public void SetDefaultStyle() => Grey(Color.White, false);

    /// <summary>Grey for a unit that is dead, or that stands on the board already.</summary>
    public void SetAliveVisibility(bool isAlive) => Grey(isAlive ? Color.White : new(0.5f, 0.52f, 0.6f), !isAlive);

    /// <summary>Darker grey for a unit that cannot be chosen.</summary>
    public void SetAvailability(bool isAvailable) => Grey(isAvailable ? Color.White : new(0.36f, 0.38f, 0.46f), !isAvailable);
    public void SetUnavailable() => SetAvailability(false);

    public void SetSelectionVisibility(bool isVisible, Color? overrideColor = null)
    {
        SelectionMarker.SetActive(isVisible);
        // Set on each call, so an override colour lasts only until the next call without one.
        SelectionMarkerImage.Color = overrideColor ?? SelectionDefaultColor;
    }

    public void SetSpecialEventMarkerVisibility(bool isVisible) => SpecialEventMarker.SetActive(isVisible);
    public void SetSpecialCampaignMarkerVisibility(bool isVisible) => SpecialCampaignMarker.SetActive(isVisible);
    public void SetRemoveMarkerVisibility(bool isVisible) => RemoveMarker.SetActive(isVisible);

    /// <summary>The battle counts the unit as weaker than it is.</summary>
    public void SetUnitCappedMarkerVisibility(bool show) => GuildWarsMarker.SetActive(show);
    public void SetBorrowedEffectVisibility(bool show) => BorrowedMarker.SetActive(show);

    public void ShowMowEnhancements(List<MachineOfWarEventEnhancementType>? mowEnhancements)
    {
        // The clones are destroyed before the list forgets them; a null or empty argument thus
        // just removes the icons.
        _enhancements.ForEach(icon => EngineObject.Destroy(icon.SceneObject));
        _enhancements.Clear();
        foreach (var enhancement in mowEnhancements ?? [])
        {
            var icon = EngineObject.Clone(Templates.Get<KalnUnitInfoBarUnitEffectIcon>(UnitBarEffectIconView.Name), MowEnhancementContainer);
            icon.Show(enhancement, null);
            _enhancements.Add(icon);
        }
    }

    [OnTap]
    public void HandleOnTapped()
    {
        // Before the first Load there is no model, and a tap does nothing.
        if (_unitModel != null) _onTapped?.Invoke(this, _unitModel);
    }

    private void ResetExtras()
    {
        foreach (var extra in (SceneObject[])[DeadVisuals, SpecialEventMarker, SpecialCampaignMarker, RemoveMarker, GuildWarsMarker, BorrowedMarker, HealthBar, HealthPreviewBar]) extra.SetActive(false);
        SetSelectionVisibility(false);
        SetDefaultStyle();
    }

    private void Grey(Color tint, bool shaded)
    {
        Image.Color = tint;
        Shade.SetActive(shaded);
    }

    private static void Fill(Image bar, int value, int maximum) => bar.RectTransform.AnchorMax = new(Share(value, maximum), 1);
    /// <summary>
    /// The cast prevents integer division, and the divisor is at least 1, so a zero maximum cannot
    /// divide by zero. 30 of 120 gives 0.25, 150 of 120 gives 1, and negative health gives 0.
    /// </summary>
    private static float Share(int value, int maximum) => Math.Clamp(value / (float)Math.Max(1, maximum), 0, 1);
}
