using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shown while an opponent is being searched.</summary>
public sealed class SyncPvpFindMatchPopup : KalnBasePopup
{
    private const int Order = 865;
    private const float Width = 940, DegreesPerSecond = 120, Dusk = 0.5f;

    /// <summary>The gap between the heroes and the machine of war, as a share of a portrait's width.</summary>
    private const float MachineOfWarSpacer = 0.3f;

    internal SyncPvpMatchTitle MatchTitle = null!;
    internal RectTransform HeroContainer = null!, SearchSign = null!;
    internal TextLabel WaitingTimeText = null!, VersionText = null!;
    private Image _background = null!;
    private Action? _onCancelTapped;
    private float _start;
    private DateTime? _ends;

    /// <summary>Whether the connection is lost. The search goes on when it is back.</summary>
    internal bool IsOffline { private get; set; }

    public void Init(ISyncPvpProgression syncPvpProgression) => MatchTitle.Init(TooltipManager, syncPvpProgression);

    /// <param name="machineOfWar">The machine of war, which stands a little apart from the heroes; null for none.</param>
    /// <param name="ends">When the event ends and the search is stopped; null for no end.</param>
    /// <param name="version">The version of the rules, which tells developers why two devices don't find each other.</param>
    public void Show(
        List<IUnitModel> units, SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet, Action? onCancelTapped, bool supportsMachinesOfWar, bool isFactionWar, IUnitModel? machineOfWar = null, DateTime? ends = null,
        string version = "")
    {
        (_onCancelTapped, _start, _ends) = (onCancelTapped, Clock.RealNow, ends);
        if (machineOfWar != null) units = [.. units, machineOfWar];
        VersionText.Text = version;
        MatchTitle.Show(matchType, ruleSet, supportsMachinesOfWar, isFactionWar);
        // The background has the colour that the rules have on the event's page.
        if (Art.SeasonLook.Of($"{ruleSet}") is { Air: var air }) _background.Color = new(air.R * Dusk, air.G * Dusk, air.B * Dusk, 0.86f);
        ReturnAllTrackedInstancesToPool();
        // All heroes stand in one row, also the larger number for a draft.
        const float gap = 8;
        var places = units.Count + (machineOfWar != null ? MachineOfWarSpacer : 0);
        var step = MathF.Min(HeroWidgetView.Width * 0.8f + gap, HeroContainer.SizeDelta.X / Math.Max(1, places));
        var scale = (step - gap) / HeroWidgetView.Width;
        for (var i = 0; i < units.Count; i++)
        {
            var widget = WidgetPool.GetTrackedInstance(this, GuiId.SyncPvpFindMatchPopup, WidgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height), HeroContainer);
            widget.Load(units[i], (card, unit) => TooltipManager.ShowBattlePreviewPopup_EnemyInfo(card.SceneObject, unit, null), ButtonSoundGlobalConfigType.General);
            widget.TellAtRest();
            widget.Transform.LocalScale = new(scale, scale, 1);
            widget.Place(Align.MiddleCenter, (i + (units[i] == machineOfWar ? MachineOfWarSpacer : 0) - (places - 1) * 0.5f) * step, 0);
        }
        // The screen must not turn off, as the player touches nothing while waiting.
        Display.KeepAwake = true;
        AnimateShow();
    }

    public override void HandleOnCloseTapped() => _onCancelTapped?.Invoke();

    protected override void OnStartedHiding()
    {
        Display.KeepAwake = false;
        base.OnStartedHiding();
    }

    protected override void OnFrame()
    {
        SearchSign.LocalAngles = new(0, 0, -Clock.RealNow * DegreesPerSecond % 360);
        if (!IsHidden() && TimeManager.ServerTimeUtc() > _ends)
        {
            _ends = null;
            HandleOnCloseTapped();
        }
        WaitingTimeText.Text = IsOffline ? HudTexts.Get(KalnLocalization.GuildBoss.BattleStartButton_WaitingForLoadBattleCallback) : KalnLocalization.Time_DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan.FromSeconds((int)(Clock.RealNow - _start)));
    }

    protected override void OnCreated()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        _background = Shape.New<Image>("Scrim", "scrim", this).Stretch();
        _background.RaycastTarget = true;
        var panel = Panel("panel", this, Align.MiddleCenter, 0, 0, Width, 900);
        (Content, panel.RaycastTarget) = (panel.RectTransform, true);
        LabelExtensions.Term("Headline", "title.center", panel, Align.UpperCenter, 0, -30, Width - 60, 80).Show("UI/SyncPvp_FindMatch_Title");
        var title = At(Shape.New<RectTransform>("Match", "", panel), Align.UpperCenter, 0, -130, Width - 60, 128);
        MatchTitle = SyncPvpMatchTitle.Create(title, Width - 60);
        MatchTitle.Stretch();
        SearchSign = Sign("again", "cyan+30", panel, Align.MiddleCenter, 0, 70, 150).RectTransform;
        WaitingTimeText = Text("", "heading.center", panel, Align.MiddleCenter, 0, -40, 300, 60, Align.MiddleCenter);
        VersionText = Text("", "caption.center", panel, Align.UpperCenter, 0, -262, Width - 60, 36, Align.MiddleCenter);
        (VersionText.Wrap, VersionText.MinSize, VersionText.MaxSize) = (false, 14, VersionText.FontSize);
        HeroContainer = At(Shape.New<RectTransform>("Heroes", "", panel), Align.MiddleCenter, 0, -186, Width - 40, 200);
        var cancel = At(Shape.New<Button>("Cancel", "button", panel).Text(""), Align.LowerCenter, 0, 32, 420, 112);
        cancel.GetInChildren<TextLabel>(inactive: true)[0].Say(static () => HudTexts.Get(KalnLocalization.Ui.Button_Cancel).ToUpperInvariant());
        cancel.Clicked.Add(HandleOnCloseTapped);
        SceneObject.SetActive(false);
    }
}
