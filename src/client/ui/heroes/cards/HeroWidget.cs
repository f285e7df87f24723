using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The card of a unit. Its user can add marks after loading it.</summary>
public sealed partial class HeroWidget : PoolableWidget
{
    public readonly record struct Options(bool HideRank, bool ForceShowAsDead, bool ShowAsUnowned);

    internal const float StarSize = 30;
    private const float DotScale = 0.8f;

    /// <summary>The card's object has this name followed by the unit's id, by which tutorials find it.</summary>
    internal const string GAMEOBJECT_NAME_FOR_TUTORIAL = "ButtonPortrait_";

    internal Image Image = null!, Background = null!, SelectionMarkerImage = null!;
    internal SceneObject SelectionMarker = null!, DeadVisuals = null!, SpecialEventMarker = null!, SpecialCampaignMarker = null!, RemoveMarker = null!,
        GuildWarsMarker = null!, BorrowedMarker = null!, Shade = null!, TooltipAnchor = null!;
    internal TextLabel NameText = null!, LevelText = null!, PowerText = null!;
    internal SceneObject LevelContainer = null!, HealthBar = null!, HealthPreviewBar = null!;
    internal Image HealthFill = null!, HealthPreviewFill = null!, RankIcon = null!;
    internal TextLabel HealthText = null!;
    internal List<Image> Stars = null!, StarRims = null!;
    internal SceneObject UnlockProgressBar = null!, LockedVisuals = null!, LegendaryFrameEffect = null!, MaxedOutEffect = null!, MachineOfWarMarker = null!;
    internal Image ProgressBarImage = null!;
    internal TextLabel ProgressText = null!, ShardsDisplayAmountText = null!, DebugInfoId = null!;
    internal RectTransform MowEnhancementContainer = null!, StarRow = null!;
    internal Color SelectionDefaultColor;

    private readonly List<KalnUnitInfoBarUnitEffectIcon> _enhancements = [];
    private Action<HeroWidget, IUnitModel>? _onTapped;
    private IUnitModel? _unitModel;
    private HeroWidgetData? _data;
    private ImprovementWidget? _improvementWidget;
    private int _maximum, _remaining, _previewMaximum;
    private bool _tellsAtRest;

    public IUnitModel? UnitModel => _unitModel;

    /// <summary>Shows a unit in a battle or a line-up, where no unit is locked.</summary>
    public void Load(
        IUnitModel? unitModel, Action<HeroWidget, IUnitModel>? onHeroTapped, ButtonSoundGlobalConfigType buttonSoundType = ButtonSoundGlobalConfigType.Tooltip, Options options = default,
        List<MachineOfWarEventEnhancementType>? mowEnhancements = null, UnitRarity? showMaxedOutEffectIfMaxedOut = null) =>
        Load(new()
        {
            unitModel = unitModel, isRewardPreview = true, buttonSoundType = buttonSoundType, Options = options, MowEnhancements = mowEnhancements, showMaxedOutEffectIfMaxedOut = showMaxedOutEffectIfMaxedOut,
        }, onHeroTapped);

    /// <summary>Shows the unit's internal id, for developers.</summary>
    public void ShowDebugInfo()
    {
        DebugInfoId.SceneObject.SetActive(_unitModel != null);
        DebugInfoId.Text = _unitModel?.Id ?? "";
    }

    /// <summary>Shows an explanation when a mouse rests on the card, until the card shows another unit.</summary>
    /// <param name="show">Shows the explanation, for cards where a tap does something else. Null to do the same as a tap.</param>
    public void TellAtRest(Action? show = null)
    {
        ExplanationExtensions.TellAtRest(this, show ?? HandleOnTapped);
        _tellsAtRest = true;
    }

    /// <summary>Shows only the face, for units that the player knows by now. The card can then be square.</summary>
    public void ShowOnlyFace()
    {
        NameText.SceneObject.SetActive(false);
        PowerText.SceneObject.SetActive(false);
        ShowStars(0);
    }

    /// <summary>Shows an entry of a list.</summary>
    public void Show(HeroWidgetData data)
    {
        Forget();
        (_data = data).Widget = this;
        Load(data, (widget, unit) => data.HandleOnHeroTapped(unit));
        if (data is { onRested: { } onRested, unitModel: { } rested }) TellAtRest(() => onRested(rested));
        if (data.Health is var (maximum, remaining)) LoadHealth(maximum, remaining, data.Options.ForceShowAsDead);
        SetSelectionVisibility(data.IsSelectionVisible);
    }

    private void Load(HeroWidgetData data, Action<HeroWidget, IUnitModel>? onHeroTapped)
    {
        var unit = data.unitModel;
        (_unitModel, _onTapped) = (unit, onHeroTapped);
        KalnClickablePreset.On(this, ButtonSoundType.Dynamic).SetSounds(data.buttonSoundType);
        // Tutorials find cards by this name, so that it must not be that of the unit that was shown before.
        SceneObject.Name = unit != null ? GAMEOBJECT_NAME_FOR_TUTORIAL + unit.Id : nameof(HeroWidget);
        ResetExtras();
        var isMachine = data.isMachineOfWar || unit?.IsMachineOfWar() == true;
        var isLocked = !data.isRewardPreview && (unit?.IsLocked() ?? !isMachine);
        var rarity = unit?.GetRarity() ?? UnitRarity.Common;
        Background.Frame("tile." + rarity.ToString().ToLowerInvariant(), KalnVisuals.UnitRarityFrameSprite(rarity.ToRarity(), isMachine));
        LegendaryFrameEffect.SetActive(rarity == UnitRarity.Legendary);
        MaxedOutEffect.SetActive(data.showMaxedOutEffectIfMaxedOut is { } highest && unit?.IsMaxedOutAtRarity(highest) == true);
        // The look of an announced unit is secret.
        var isAnnounced = unit?.GetLockedType() == UnitLockedType.ComingSoon;
        var visual = unit?.VisualId is { Length: > 0 } own ? own : unit?.Id ?? "";
        var nobody = isMachine ? Engine.Views.Theme.Icon("engine") : KalnVisuals.GeneralUnknownSprite();
        Image.Sprite = data.unitSprite ?? (unit is null ? nobody : isAnnounced ? KalnVisuals.UnitComingSoon(visual) : KalnVisuals.UnitRoundPortraitSprite(visual));
        NameText.SceneObject.SetActive(true);
        NameText.Say(unit is null ? "" : isAnnounced ? "UI/ComingSoon" : HudTexts.UnitNameTerm(unit.Id));
        NameText.Color = Engine.Views.Theme.Color(isLocked ? "muted+20" : "text");
        if (isLocked) Grey(new(0.34f, 0.37f, 0.5f), false);
        LockedVisuals.SetActive(isLocked && unit != null && !isAnnounced);
        var level = unit?.GetLevel() ?? 0;
        LevelContainer.SetActive(level > 0 && !isLocked && !data.Options.HideRank);
        ShowRankIcon(unit?.GetRank() ?? 0, unit?.IsLocked() ?? true, data.Options, isMachine);
        LevelText.Text = level.ToString();
        ShowStars(isLocked ? 0 : unit?.GetCurrentStarLevel() ?? 0);
        UnlockProgressBar.SetActive(unit != null && data.showUnlockProgressBar && ShowWayToRecruiting(unit, data.considerEventShards));
        // A preview of a possible unit has no power.
        PowerText.SceneObject.SetActive(!isLocked && unit?.GetPower() > 1);
        PowerText.Text = Numbers.Write(unit?.GetPower() ?? 0);
        ShardsDisplayAmountText.SceneObject.SetActive(data.showShardsAmount && unit != null);
        if (data.showShardsAmount && unit != null) ShardsDisplayAmountText.Say("UI/ElderShopScreen_Shards", ("AMOUNT", Menus?.Player?.resourceProgression.GetResourceAmount(ResourceCategory.Shards, unit.Id) ?? 0));
        ShowDot(data, isLocked);
        MachineOfWarMarker.SetActive(isMachine);
        SetBorrowedEffectVisibility(data.Options.ShowAsUnowned);
        ShowMowEnhancements(data.MowEnhancements);
        if (data.Options.ForceShowAsDead) LoadDeath(true);
    }

    private void ShowRankIcon(int rank, bool isLocked, Options options, bool isMachineOfWar)
    {
        RankIcon.Transform.Parent!.SceneObject.SetActive(!isLocked && !isMachineOfWar && !options.HideRank);
        (RankIcon.Sprite, RankIcon.Color) = KalnVisuals.RankSprite(rank);
    }

    private void ShowStars(int level)
    {
        var (count, color) = StarLook.Of(level);
        for (var i = 0; i < Stars.Count; i++)
        {
            Stars[i].Color = color;
            foreach (var star in (ReadOnlySpan<Image>)[StarRims[i], Stars[i]])
            {
                star.SceneObject.SetActive(i < count);
                star.RectTransform.AnchoredPosition = new((i - (count - 1) * 0.5f) * StarSize, 0);
            }
        }
    }

    /// <summary>Shows the progress towards unlocking the unit.</summary>
    /// <returns>False when the unit is unlocked or needs no shards.</returns>
    private bool ShowWayToRecruiting(IUnitModel unit, bool considerEventShards)
    {
        if (Menus?.Player is not { } player || !unit.IsLocked()) return false;
        var status = KalnHeroDetailsScreen.GetWayTo(unit, player);
        var (have, needed) = (status.GetShardAmount(considerEventShards), status.GetRequiredShardAmount(considerEventShards));
        if (needed <= 0) return false;
        var isReady = unit.IsPendingUnlock();
        // The bar has the same colours as on the hero's page.
        var fill = !considerEventShards ? "bar.fill" : status.IsInCurrentHre ? "bar.fill.gold" : status.IsInCurrentLeg ? "bar.fill.green" : "bar.fill";
        ProgressBarImage.Style(isReady ? "bar.fill.green" : fill);
        Fill(ProgressBarImage, isReady ? needed : have, needed);
        ProgressText.Say(isReady ? "UI/HeroCard_Recruit" : Numbers.Write(have, needed));
        return true;
    }

    /// <summary>Shows how much of the unit can be improved, or could be with more resources. The dot is updated as long as the card shows this unit.</summary>
    private void ShowDot(HeroWidgetData data, bool isLocked)
    {
        if (_improvementWidget != null)
        {
            _improvementWidget.OnUpdateGreenDot = null;
            _improvementWidget.Hide();
        }
        if (!data.showGreenDot) return;
        // The dot is small, so that the level beside it stays readable.
        _improvementWidget ??= ImprovementWidget.SetUp(this, null, x: 14, y: 16);
        _improvementWidget.Transform.LocalScale = new(DotScale);
        _improvementWidget.ShowNumber = data.customGreenDot?.ShowNumber() ?? data.showGreenDotForUpgradeId is null;
        _improvementWidget.SetState(Now());
        _improvementWidget.OnUpdateGreenDot = Now;

        ImprovementState Now() => GetUnitImprovementState(data, isLocked);
    }

    private ImprovementState GetUnitImprovementState(HeroWidgetData data, bool isLocked) => data switch
    {
        _ when Menus?.Player is null || data.unitModel is null || isLocked && !data.unitModel.IsPendingUnlock() => ImprovementState.None,
        { customGreenDot: { } own } => own.GetImprovementState(),
        { showGreenDotForUpgradeId: { } upgrade } => Menus.Player.ImprovementCalculator.GetForUnit(upgrade, data.unitModel.Id),
        _ => Menus.Player.ImprovementCalculator.GetForUnit(data.unitModel.Id).ConvertRedToNone(),
    };

    /// <inheritdoc cref="Load"/>
    public void LoadWithHealth(
        IUnitModel unitModel, int maxHealth, int remainingHealth, Action<HeroWidget, IUnitModel>? onHeroTapped,
        ButtonSoundGlobalConfigType buttonSoundType = ButtonSoundGlobalConfigType.Tooltip, Options options = default, List<MachineOfWarEventEnhancementType>? mowEnhancements = null)
    {
        Load(unitModel, onHeroTapped, buttonSoundType, options, mowEnhancements);
        LoadHealth(maxHealth, remainingHealth, options.ForceShowAsDead);
    }

    private void LoadHealth(int maxHealth, int remainingHealth, bool isDead)
    {
        (_maximum, _remaining) = (maxHealth, remainingHealth);
        ShowHealthBar(maxHealth > 0);
        Fill(HealthFill, remainingHealth, maxHealth);
        ShowHealthText(remainingHealth, maxHealth);
        LoadDeath(isDead || remainingHealth < 1 && maxHealth > 0);
    }

    private void ShowHealthBar(bool isVisible)
    {
        HealthBar.SetActive(isVisible);
        StarRow.AnchoredPosition = new(0, isVisible ? HeroWidgetView.StarsAboveBar : HeroWidgetView.StarsAt);
        // The mark stands higher, so that the numbers above the bar stay readable: players choose by them.
        DeadVisuals.Get<RectTransform>()!.AnchoredPosition = new(0, isVisible ? HeroWidgetView.WoundAboveNumbers : HeroWidgetView.WoundAt);
    }

    public void UpdateHealth(int remainingHealth, bool animate)
    {
        _remaining = remainingHealth;
        Change(HealthFill, Share(remainingHealth, _maximum), animate);
        ShowHealthText(remainingHealth, _maximum);
    }

    /// <summary>Shows the health that the unit will have. The bar stays hidden for a unit without health.</summary>
    public void LoadHealthPreview(int maxHealth, int remainingHealth)
    {
        _previewMaximum = maxHealth;
        HealthPreviewBar.SetActive(maxHealth > 0);
        Fill(HealthPreviewFill, remainingHealth, maxHealth);
        ShowHealthText(remainingHealth, maxHealth);
    }

    public void UpdateHealthPreview(int remainingHealth, bool animate)
    {
        Change(HealthPreviewFill, Share(remainingHealth, _previewMaximum), animate);
        ShowHealthText(remainingHealth, _previewMaximum);
    }

    /// <summary>Writes the unit's health, or that of the preview while there is one.</summary>
    private void ShowHealthText(int health, int maximum)
    {
        HealthText.SceneObject.SetActive(maximum > 0);
        HealthText.Text = Numbers.Write(health, maximum);
    }

    /// <summary>Lets a light fall on a unit that is healed or revived.</summary>
    public void ShowHealEffect(bool isResurrecting)
    {
        var color = Engine.Views.Theme.Color(isResurrecting ? "gold" : "green+25");
        var light = Parts.Light("white", this, Align.MiddleCenter, 0, 0, HeroWidgetView.Width * 1.9f, HeroWidgetView.Height * 1.6f, "rays").Spin(20);
        Tween.To(light, () => 1f, alpha => light.Color = color.WithAlpha(alpha), 0f, 1.4f, Ease.SineIn).OnDone(() => EngineObject.Destroy(light.SceneObject));
    }

    private static void Change(Image bar, float to, bool animate)
    {
        var fill = bar.RectTransform;
        if (animate) Tween.To(fill, () => fill.AnchorMax, value => fill.AnchorMax = value, new Vector2(to, 1), 0.5f, Ease.QuadOut);
        else fill.AnchorMax = new(to, 1);
    }

    public void HideHealthPreview()
    {
        HealthPreviewBar.SetActive(false);
        ShowHealthText(_remaining, _maximum);
    }

    public void LoadDeath(bool isDead)
    {
        DeadVisuals.SetActive(isDead);
        SetAliveVisibility(!isDead);
    }

    // Looks: the last call decides
    public void SetDefaultStyle() => Grey(Color.White, false);

    /// <summary>Makes the card paler for a unit that is dead. It must stay recognisable.</summary>
    public void SetAliveVisibility(bool isAlive) => Grey(isAlive ? Color.White : new(0.62f, 0.64f, 0.72f), false);

    /// <summary>Makes the card dark grey for a unit that can't be chosen.</summary>
    public void SetAvailability(bool isAvailable) => Grey(isAvailable ? Color.White : new(0.36f, 0.38f, 0.46f), !isAvailable);
    public void SetUnavailable() => SetAvailability(false);

    public void SetSelectionVisibility(bool isVisible, Color? overrideColor = null)
    {
        SelectionMarker.SetActive(isVisible);
        SelectionMarkerImage.Color = overrideColor ?? SelectionDefaultColor;
    }

    public void SetSpecialEventMarkerVisibility(bool isVisible) => SpecialEventMarker.SetActive(isVisible);
    public void SetSpecialCampaignMarkerVisibility(bool isVisible) => SpecialCampaignMarker.SetActive(isVisible);
    public void SetRemoveMarkerVisibility(bool isVisible) => RemoveMarker.SetActive(isVisible);

    /// <summary>Marks a unit whose power is capped in the battle.</summary>
    public void SetUnitCappedMarkerVisibility(bool show) => GuildWarsMarker.SetActive(show);
    public void SetBorrowedEffectVisibility(bool show) => BorrowedMarker.SetActive(show);

    public void ShowMowEnhancements(List<MachineOfWarEventEnhancementType>? mowEnhancements)
    {
        _enhancements.ForEach(icon => WidgetPool.ReturnTrackedInstance(icon));
        _enhancements.Clear();
        foreach (var enhancement in mowEnhancements ?? [])
        {
            var icon = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<KalnUnitInfoBarUnitEffectIcon>(KalnUnitInfoBarUnitEffectIcon.Size, KalnUnitInfoBarUnitEffectIcon.Size), MowEnhancementContainer);
            icon.Show(enhancement, null);
            _enhancements.Add(icon);
        }
    }

    public void HandleOnTapped() => _onTapped?.Invoke(this, _unitModel!);
    protected override void Build() => HeroWidgetView.Build(this);

    public override void ReturnToPool()
    {
        Forget();
        _enhancements.Clear();
        base.ReturnToPool();
    }

    /// <summary>Disconnects the entry of the list, which can outlive the card.</summary>
    private void Forget()
    {
        if (_data?.Widget == this) _data.Widget = null;
        _data = null;
    }

    private void ResetExtras()
    {
        foreach (var extra in (SceneObject[])[DeadVisuals, SpecialEventMarker, SpecialCampaignMarker, RemoveMarker, GuildWarsMarker, BorrowedMarker, HealthPreviewBar, HealthText.SceneObject, DebugInfoId.SceneObject])
            extra.SetActive(false);
        (_maximum, _remaining) = (0, 0);
        // The next user of the card may have another explanation.
        if (_tellsAtRest) EngineObject.DestroyNow(Get<Explanation>());
        _tellsAtRest = false;
        ShowHealthBar(false);
        SetSelectionVisibility(false);
        SetDefaultStyle();
    }

    private void Grey(Color tint, bool shaded)
    {
        Image.Color = tint;
        Shade.SetActive(shaded);
    }

    private static void Fill(Image bar, int value, int maximum) => bar.RectTransform.AnchorMax = new(Share(value, maximum), 1);
    private static float Share(int value, int maximum) => Math.Clamp(value / (float)Math.Max(1, maximum), 0, 1);
}

/// <summary>The stars of a level: one to five in gold, then one to five in red, and at last the legendary one.</summary>
public readonly record struct StarLook(int Count, Color Color)
{
    public const int Most = 5;

    public static StarLook Of(int level) => level switch
    {
        <= 0 => new(0, Color.White),
        <= Most => new(level, Engine.Views.Theme.Color("gold")),
        <= Most * 2 => new(level - Most, Engine.Views.Theme.Color("enemy+10")),
        _ => new(1, Engine.Views.Theme.Color("violet+30")),
    };
}
