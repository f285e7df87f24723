/*
 * Leads the player through a run of a tier, with the map above and a panel for the next step
 * below. Fill writes the present state to the page, while _before and _partsBefore hold back old
 * stars, nodes and shards until an animation has shown the change. One animation at a time runs in
 * _sequence; it ends by clearing these values and calling Refresh. Each filling sets _isDue, after
 * which OnFrame looks for chests, an unlocked machine and the end of the run, as soon as no
 * animation runs and nothing covers the page. Show(int) has to be used to enter, since it sets the
 * tier.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;
using BeforeBattleData = KalnClient.ShowMachinesOfWarCampaignViewCommand.BeforeBattleData;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The page is created at the first access and kept for later ones.
    /// </summary>
    public IMenu<MachinesOfWarEventCampaignView> machinesOfWarCampaign => field ??= Create<MachinesOfWarEventCampaignView>();
}

/// <summary>
/// The page with the map of a tier and the run through it. The gold button leads to the next step; at a fork each way has its button. After a battle or an enhancement the changes are animated first, then chests open and a complete machine is unlocked.
/// </summary>
public sealed class MachinesOfWarEventCampaignView : PageScreen
{
    private const int StartRunTimeoutInS = 10;
    private const float BeforeImprovement = 0.4f, AfterParts = 0.25f, GiftSize = 108, PlateSize = 130, GoalWidth = 370, ShadeHeight = 460, TokensWidth = 560, LongestFlight = 3, SideTop = 190, DaysWidth = 330, DaysHeight = 76;
    private const string Failed = "UI/MoW_Event_Generic_Error";

    private PageStage _stage = null!;
    private MachinesOfWarEventCampaignMap _map = null!;
    private TextLabel _name = null!, _stars = null!, _alive = null!, _title = null!, _below = null!, _number = null!;
    private Image _starSign = null!, _plate = null!, _sign = null!;
    private WidgetList<MachinesOfWarEventEnhancementWidget> _gifts = null!;
    private RectTransform _giftColumn = null!, _goal = null!, _land = null!;
    /// <summary>
    /// The size of the landscape's area for which the camera was fitted last.
    /// </summary>
    private Vector2 _seen;
    private MachinesOfWarEventUnitProgressView _machine = null!;
    private Button _end = null!;
    private Countdown _time = null!;
    private DailyProgressWidget _days = null!;
    private Fact _bonus = null!, _tokensLeft = null!;
    private readonly IntervalScheduler _everySecond = new(1);
    private SceneObject _tokenRow = null!, _choice = null!;
    private StaminaTokensWidget _tokens = null!;
    private WidgetList<MachinesOfWarEventChoiceWidget> _ways = null!;
    private CostButton _go = null!;

    /// <summary>
    /// The tier on show. Everything the page asks the event about a run refers to it.
    /// </summary>
    private int _tier;
    /// <summary>
    /// The open step if there is exactly one. It is null at a fork as well as at the end, so the
    /// number of open stops is needed to tell these apart.
    /// </summary>
    private MachinesOfWarStop? _next;

    /// <summary>When the costs of a run were shown for confirmation.</summary>
    private Appearance? _asked;

    /// <summary>The state before the last battle, until the map has shown the changes.</summary>
    private BeforeBattleData? _before;

    /// <summary>The number of the machine's shards before a chest was opened, until the new ones have been counted.</summary>
    private int? _partsBefore;
    /// <summary>
    /// Not null while an animation runs. Updates of the event then don't refresh the page, and
    /// OnFrame opens nothing.
    /// </summary>
    private Routine? _sequence;
    /// <summary>
    /// Ends the flight of an enhancement that takes too long; see ShowEnhancementParticles.
    /// </summary>
    private AutomaticallyResumingCoroutine? _timeoutCoroutine;

    /// <summary>Whether there may be a chest to open.</summary>
    private bool _isDue;

    /// <summary>Whether the last step was an enhancement instead of a battle.</summary>
    private bool _isAfterGift;

    private UserProgression Player => Menus.Player;
    private IMachinesOfWarEventProgression Event => Player.MachinesOfWarEventProgression;

    protected override string Title => "";
    protected override bool IsOpen => true;
    protected internal override KalnTabType Tab => KalnTabType.Battle;
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.Gold, ResourceBarContentType.RaidTicket, ResourceBarContentType.Gems];

    public void Show(int tierIndex)
    {
        // This must come before _before is read, because it clears that field.
        StopSequence();
        _tier = tierIndex;
        (_before, _isAfterGift) = (Menus.MachinesOfWarMap.GetBeforeBattleData(), false);
        // The data serve for one showing, so that opening the page again does not replay the same
        // battle.
        Menus.MachinesOfWarMap.ResetBeforeBattleData();
        // The page is filled with _before in place, so it starts with the old stars, shards and
        // node state from which the animation sets out.
        Show();
        if (_before is { } before) Begin(ShowWhatHasChanged(before));
    }

    public override void Show()
    {
        // Removing the handler first keeps it attached once, even if Show is called again while
        // the page is open.
        Event.OnStateUpdated -= HandleOnStateUpdated;
        Event.OnStateUpdated += HandleOnStateUpdated;
        base.Show();
    }

    /// <summary>During a run the button leads to the battle tab, as the other tiers can't be opened.</summary>
    public override void HandleOnBackButtonPressed() => Menus.navigation.LeadBack(() =>
    {
        // The tier's own run is what counts here, so without one the way back is the event's
        // screen.
        if (Event.IsRunStarted(_tier)) ViewCommandExecutor.ToBattleTab(true);
        else ViewCommandExecutor.ShowMachinesOfWarEventScreen();
    });

    /// <summary>A running animation fills the page again at its end.</summary>
    private void HandleOnStateUpdated()
    {
        // Without a chosen machine there is no run to show, so the page is left even in the middle
        // of an animation.
        if (string.IsNullOrEmpty(Event.GetChosenUnit())) ViewCommandExecutor.ShowMachinesOfWarEventScreen();
        else if (_sequence == null) Menus.Refresh();
    }

    protected override void HideInternal()
    {
        Event.OnStateUpdated -= HandleOnStateUpdated;
        // Routines must not go on for a hidden page. The values held back are dropped too, and the
        // next filling shows the present state.
        StopSequence();
        base.HideInternal();
    }

    // Building the page

    protected override PageStage BuildStage()
    {
        // The area stretches over the head and is ignored by its layout, so that the texts and
        // cards are placed as if it were not there.
        var place = Shape.New<RectTransform>("Land", "", Head).Stretch();
        place.SceneObject.Add<LayoutElement>().Ignore = true;
        _land = place;
        return _stage = PageStage.Open(place, CampaignLand.Mood, CampaignLand.Ambient);
    }

    protected override void Build()
    {
        // The map needs _stage, so BuildStage has to run before this method.
        _map = MachinesOfWarEventCampaignMap.Create(this, _stage, HandleOnNodeTapped, ExplainStop);
        // The shade hangs from the top edge, 460 high. It takes the lowest place after the map was
        // put there, and so lies under the map's buttons.
        var shade = Shade("up", "night/92", this).RectTransform;
        (shade.AnchorMin, shade.OffsetMin, shade.Transform.SiblingIndex) = (new(0, 1), new(0, -ShadeHeight), 0);

        var words = At(Stack(Head, 10), Align.UpperCenter, 0, 0, PageLayout.Width, 0);
        words.SceneObject.Add<FitContent>().Height = true;
        (words.ExpandWidth, words.ChildAlignment) = (false, Align.UpperCenter);
        _name = Text("", "display", words).Rim(5);
        var facts = Row(words, 12);
        _time = Countdown.On(AddFact("clock", "gold").Text);
        (_starSign, _stars) = AddFact("star", "gold");
        _starSign.NameAtRest("UI/MoW_Map_Stars_Name");
        _stars.NameAtRest("UI/MoW_Map_Stars_Name");
        (var people, _alive) = AddFact("people", "green");
        // The tap is taken by the whole pill around the sign and the number, not just by the sign.
        people.RectTransform.Parent!.Tell(() => TooltipManager?.ShowCharacterRestrictionForMachinesOfWarEvent(people.SceneObject, Player.UnitProgression, Event, null, showHealth: true, _tier));
        MachinesOfWarEventTokenWidgetVisuals visuals = new();
        // The visuals get the tokens at the moment of the tap, so the tooltip tells their present
        // state.
        _tokensLeft = Fact.Create(visuals.Sign, facts, anchor =>
        {
            visuals.Init(TooltipManager, Event.GetStaminaProgression());
            visuals.HandleOnBattleTokensTapped(anchor);
        });
        _bonus = MachinesOfWarEventScreen.CreateEcBonus(facts);
        Sign("info", "muted+40", facts, 52).Explain(KalnLocalization.MachinesOfWar.CampaignViewInfoTooltip, ArrowPosition.Up);

        // The enhancements that the run has collected, and the machine with its shards.
        var days = At(Row(Head, 0, "pill"), Align.UpperLeft, 0, -SideTop, DaysWidth, DaysHeight);
        days.Padding = new(14, 14, 6, 10);
        _days = DailyProgressWidget.Create(days, Player.TimeSource).Grow();
        // The column starts below the card with the days: 190 + 76 + 14 = 280 from the top.
        var gifts = At(Stack(Head, 14), Align.UpperLeft, 0, -SideTop - DaysHeight - 14, GiftSize, 0);
        gifts.SceneObject.Add<FitContent>().Height = true;
        (_giftColumn, _gifts) = (gifts.RectTransform, new(this, gifts, GiftSize, GiftSize));
        var goal = At(Stack(Head, 14), Align.UpperRight, 0, -SideTop, GoalWidth, 0);
        goal.SceneObject.Add<FitContent>().Height = true;
        (goal.ExpandWidth, goal.ChildAlignment, _goal) = (false, Align.UpperRight, goal.RectTransform);
        var parts = Row(goal, 0, "pill");
        parts.Padding = new(12, 16, 8, 8);
        // The 28 are the pill's padding at the left and right, 12 + 16.
        _machine = MachinesOfWarEventUnitProgressView.Create(parts, Menus, GoalWidth - 28);
        // The run does not end at the tap; EndRun is handed to the confirmation.
        _end = Act("UI/MoW_Event_Screen_Campaign_Button_End", "button.danger", goal, () => Menus.MachinesOfWarConfirmation.ExecuteEndRun(EndRun));

        // In a wide window the panel stands at the right.
        var row = Row(Body);
        row.ChildAlignment = Align.LowerRight;
        var foot = Stack(row, 16, "sheet");
        foot.Padding = new(32, 32, 24, 24);
        // Equal minimum and preferred widths without flexibility keep the panel at the page's
        // normal width, however wide the row is.
        var width = foot.SceneObject.Add<LayoutElement>();
        (width.MinWidth, width.PreferredWidth, width.FlexibleWidth) = (PageLayout.Width, PageLayout.Width, 0);
        var tokens = Row(foot);
        (_tokenRow, _tokens) = (tokens.SceneObject, StaminaTokensWidget.Create(tokens, TokensWidth, new MachinesOfWarEventTokenWidgetVisuals()));
        var step = Row(foot, 24);
        _plate = Panel("plate.next", step, Align.MiddleLeft, 0, 0, PlateSize, PlateSize * 0.88f).Flow();
        // The number and the sign lie on the same plate. ShowNextStep shows the number for a
        // battle and the sign for an enhancement.
        _number = Text("", "display", _plate, Align.MiddleCenter, 0, 2, PlateSize, 84, Align.MiddleCenter).In("goldText");
        (_number.FontSize, _number.OutlineWidth, _sign) = (64, 0, Sign("crown", "goldText", _plate, Align.MiddleCenter, 0, 3, 70));
        var about = Stack(step, 8).Grow();
        _title = Text("", "heading", about);
        _below = Text("", "body", about).In("gold+30");
        _below.Wrap = true;
        // WhyNoRun serves twice: it explains the button while it is not ready, and Go asks it
        // again before a run starts.
        _go = CostButton.Create("", "button.primary", step, Go, width: 400).Breathe(0.012f).TellWhyNot(WhyNoRun);
        _go.SceneObject.Name = "NextStep";
        var ways = Row(foot, 16);
        (ways.ExpandWidth, _choice, _ways) = (true, ways.SceneObject, new(this, ways));

        (Image Sign, TextLabel Text) AddFact(string sign, string color)
        {
            var fact = Row(facts, 10, "pill");
            fact.Padding = new(14, 18, 6, 6);
            // The names in this tuple hide nothing: the sign goes into the pill first, the text
            // after it, and callers fill the text later.
            var (image, text) = (Sign(sign, color, fact, 34), Text("", "body", fact));
            // A second line would lie under the machine's card.
            text.Wrap = false;
            return (image, text);
        }
    }

    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        // New tokens may come while the page is open.
        if (_everySecond.IsScheduled()) CountTokens();
        // In a wide window the boss stands below the goal.
        _goal.AnchoredPosition = new(0, PageLayout.IsWide ? 0 : -SideTop);
        // The visible part of the landscape depends on the size of the panel for the next step.
        if (_land.Rect.Size == _seen) return;
        // Remembering the size limits the fitting to frames in which the area has changed.
        _seen = _land.Rect.Size;
        _stage.Fit();
    }

    // Filling the page

    protected override void Fill()
    {
        // Everything below needs the event and its module, so this check has to stay first.
        if (!Event.GetVisibleLiveEvent(out var liveEvent, out var module))
        {
            // The event has ended while the page was open.
            ViewCommandExecutor.ToBattleTab(true);
            return;
        }
        // The run ends together with the event.
        _time.Show(liveEvent, Player.TimeSource, () =>
        {
            // The preview is closed, as its battle can't be fought any more and it would cover the message about the end.
            Menus.machinesOfWarPreview.Try(it =>
            {
                // The preview may exist without being open, so its state is asked before it is
                // closed.
                if (!it.IsHidden()) it.AnimateHide();
            });
            Refresh();
        });
        _days.Show(liveEvent);
        MachinesOfWarEventScreen.ShowEcBonus(_bonus, module, Player.TimeSource);
        (_isDue, _asked) = (true, null);
        // By now this filling has asked OnFrame to look for chests again and has cleared _asked,
        // so a first tap on the start button before it no longer counts as one.
        var rarity = Event.GetTierRarity(_tier);
        _name.Say(KalnLocalization.MachinesOfWar.TierRarity, _tier, rarity).In($"{rarity.ToString().ToLowerInvariant()}+45");
        // After a battle the old total stays until ShowWhatHasChanged calls ShowStars without a
        // number.
        ShowStars(_before?.CurrentTotalStars);
        _alive.Say("UI/MoW_Map_Alive", ("AMOUNT", Event.GetAvailableUnits(_tier, null).Count(it => it.RemainingHealth > 0)));
        // The old number of shards comes from before the battle or from before a chest, so that
        // CountParts can count up from it. Without either, null is passed.
        _machine.Show(_before?.CurrentAmountOfUnitShards ?? _partsBefore);
        ShowActiveEnhancements();
        var isRun = Event.IsRunStarted(_tier);
        _end.SceneObject.SetActive(isRun);
        // While a chest is open the map stays as it is. What the chest has unlocked is shown afterwards.
        if (_partsBefore == null) _map.Show(MachinesOfWarWay.Read(Event, _tier, GetNodeToCome()), _tier, Event.GetChosenUnit(), Player.UnitProgression);
        // The node keeps its old stars as well, even if the battle was won before and is merely
        // improved now.
        if (_before is { } before) _map.GetButton(before.CurrentNodeOrBattleIndex)?.ShowStars(before.CurrentBattleStars);
        ShowNextStep(isRun);
    }

    private void ShowStars(int? stars = null)
    {
        // A given number replaces the won stars: with 7 passed and 9 won the text says 7. Without
        // any value it says 0.
        var (won, most) = Event.GetStarProgress(_tier);
        _stars.Say("UI/MoW_Map_Stars", ("STARS", stars ?? won ?? 0), ("MOST", most));
    }

    private void ShowActiveEnhancements()
    {
        // Adds one widget for each enhancement and removes none, so a caller outside Fill must
        // give the old ones back first, as ShowClaimedEnhancement does.
        foreach (var gift in Event.GetActiveEnhancements().Values) _gifts.Add().Show(gift, HandleOnActiveEnhancementTapped);
    }

    /// <summary>The node of a battle that was won, but that the map does not show as won yet.</summary>
    private int? GetNodeToCome() => _before is { } before && IsNewlyWon(before) ? before.CurrentNodeOrBattleIndex : null;

    /// <summary>
    /// With forks the node must have gone from available to completed. Otherwise the run's position
    /// tells: battle 3 is newly won when the current index is 4, but not when it is still 3.
    /// </summary>
    private bool IsNewlyWon(BeforeBattleData before) => Event.IsV2()
        ? before.MapNodeState == MachineOfWarMapNodeState.Available && Event.GetNodeState(before.CurrentNodeOrBattleIndex) == MachineOfWarMapNodeState.Completed
        : before.CurrentNodeOrBattleIndex < Event.GetCurrentBattleIndex(_tier);

    private void ShowNextStep(bool isRun)
    {
        // Read without the node to come, so the panel already names the new step while the map is
        // still catching up.
        var stops = MachinesOfWarWay.Read(Event, _tier);
        var open = stops.FindAll(it => it.IsNext);
        _next = open.Count == 1 ? open[0] : null;
        var tokens = Event.GetStaminaProgression();
        // Before a run the large row shows what a start would use; during a run the small count at
        // the top takes over.
        _tokenRow.SetActive(!isRun && tokens != null);
        // The remaining tokens tell whether another run can begin after this one.
        _tokensLeft.SceneObject.SetActive(isRun && tokens != null);
        CountTokens();
        if (tokens != null) _tokens.Init(tokens, TooltipManager);
        _tokens.Show();
        _choice.SetActive(open.Count > 1);
        // With a single open step there are no buttons for ways, as the gold button leads there.
        foreach (var way in open.Count > 1 ? open : []) _ways.Add().Show(way, GetName(way), Choose, Player.UnitProgression);
        _plate.SceneObject.SetActive(_next != null);
        _number.Text = _next is { Gift: null } ? _next.Number : "";
        _sign.SceneObject.SetActive(_next is { Gift: not null });
        if (_next?.Gift is { } gift) _sign.Sprite = KalnVisuals.MowEnhancementSign(gift.Type);
        // True when another tier has the current run. No run can be started here then, and the
        // text says so.
        var isElsewhere = !isRun && Event.GetCurrentTier() != null;
        // The button also stays when nothing is open, because it then ends the run.
        _go.SceneObject.SetActive(open.Count < 2 && !isElsewhere);
        // During a run the button is always ready. Otherwise the event must be active and the
        // tokens must suffice; missing token data count as not enough.
        _go.ShowReady(() => isRun || Event.HasLiveEventState(LiveEventState.Active) && tokens?.CanSpendDefaultAmount() == true);
        if (!isRun)
        {
            _title.Say("UI/MoW_Campaign_Screen_InfoTooltip_Title_general");
            _below.Say(isElsewhere ? "UI/MoW_Map_OtherRun" : "UI/MoW_Map_Start_Description");
            _go.Words.Say("UI/MoW_Event_StartConfirmationPopup_Button_Confirm");
            // The check is passed as a function, so the price can be judged anew when tokens
            // change.
            _go.Show(Cost.BattleToken(new MachinesOfWarEventTokenWidgetVisuals(), () => tokens?.CanSpendDefaultAmount() == true));
            return;
        }
        // Shown without a cost, since the steps within a run take no token from this button.
        _go.Show();
        _go.Words.Say(_next == null ? "UI/MoW_Event_Screen_Campaign_Button_End" : _next.Gift != null ? "UI/MoW_Map_Take" : "UI/BattlePreviewPopup_Battle");
        if (open.Count > 1)
        {
            _title.Say("UI/MoW_Map_Fork");
            _below.Say("UI/MoW_Map_Fork_Description");
        }
        else if (_next == null)
        {
            _title.Say("UI/MoW_Map_Over");
            _below.Say("UI/MoW_Event_StartConfirmationPopup_EndRun_Disclaimer");
        }
        else
        {
            var (term, number) = GetName(_next);
            _title.Say(term, ("INDEX", number));
            // The stops that name the next one as their predecessor are those that come after it.
            SayWhatFollows(stops.FindAll(it => it.From.Contains(_next.Index)));
        }
    }

    private void CountTokens()
    {
        // Without token data the text stays as it was; ShowNextStep hides the count in that case.
        if (Event.GetStaminaProgression() is { } tokens)
            _tokensLeft.Say(false, text => text.SetRawText(KalnLocalization.Ui.StaminaTokens_Amount(tokens.GetCurrentAmount(), tokens.GetMaxAmount())));
    }

    private void SayWhatFollows(List<MachinesOfWarStop> following)
    {
        // The order matters: several followers are a fork whatever they are, and the checks below
        // can then rely on the first one. A chest that was collected already counts as the end.
        if (following.Count > 1) _below.Say("UI/MoW_Map_Then_Fork", ("AMOUNT", following.Count));
        else if (following.Count == 0 || following[0].Chest?.Collected == true) _below.Say("UI/MoW_Map_Then_End");
        else if (following[0].Chest != null) _below.Say("UI/MoW_Map_Then_Chest");
        else
        {
            var (term, number) = GetName(following[0]);
            // The inner name is looked up inside the function, so both texts are made together
            // whenever the label asks for them.
            _below.Say(() => HudTexts.Get("UI/MoW_Map_Then", ("WHAT", HudTexts.Get(term, ("INDEX", number)))));
        }
    }

    /// <summary>
    /// An enhancement has no number and gives an empty one. The callers pass it as INDEX all the
    /// same.
    /// </summary>
    private static (string Term, string Number) GetName(MachinesOfWarStop stop) =>
        stop.Gift is { } gift ? (KalnLocalization.MachinesOfWar.GetEnhancementNameTerm(gift.Type, useUnitEffectTerm: false)!, "")
        : (stop.IsBoss ? "UI/MoW_Map_LastBattle" : "UI/LinearHeroEvent_BattleContainer_Title", stop.Number);

    // Taps

    private void HandleOnNodeTapped(MachinesOfWarEventCampaignNodeButton button)
    {
        // This may refresh the page and give the button a newer stop, so button.Shown must be read
        // after it.
        FinishSequence();
        var stop = button.Shown;
        // A chest shows its contents, an enhancement that can't be taken now its tooltip. Battles
        // in any state and open enhancements go on to Choose.
        if (stop.Chest is { } chest) ViewCommandExecutor.ShowGenericChestContentPopup(chest.ChestId);
        else if (stop.Gift is { } gift && stop.State != MachineOfWarMapNodeState.Available) Explain(button.TooltipAnchor, gift, useUnitEffectTerm: false);
        else Choose(stop);
    }

    private void ExplainStop(MachinesOfWarEventCampaignNodeButton button)
    {
        // An ordinary battle matches none of the cases below and shows no tooltip here.
        var stop = button.Shown;
        if (stop.Gift is { } gift) Explain(button.TooltipAnchor, gift, useUnitEffectTerm: false);
        else if (stop.Chest is { } chest) Tell(Player.productsProgression.GetChestNameLocalizationTerm(chest.ChestId), chest.Collected ? "UI/MoW_Event_ChestOfTier_Open" : "UI/MoW_Event_ChestOfTier");
        else if (stop.IsBoss) Tell("UI/MoW_Map_LastBattle", MachinesOfWarWay.Read(Event, _tier).Exists(it => it.Chest?.Collected == false && it.From.Contains(stop.Index)) ? "UI/MoW_Map_Then_Chest" : "UI/MoW_Map_Then_End");

        void Tell(string name, string about) => TooltipManager?.ShowTitleDescription(button.TooltipAnchor, ArrowPosition.Down, (title, text) => (title.Term, text.Term) = (name, about));
    }

    private void Choose(MachinesOfWarStop stop)
    {
        // Choose is also called by the fork buttons and by Go, so a running animation has to be
        // ended here too.
        FinishSequence();
        // The stop may be older than the run, for example after a quick second tap, so the event
        // is asked for the state of an enhancement before the popup opens.
        if (stop.Gift != null && Event.GetNodeState(stop.Index) != MachineOfWarMapNodeState.Available) return;
        // The popup calls HandleOnEnhancementConfirmed, which starts the animation. A battle
        // instead saves its state through SaveBeforeBattleData, and Show(int) picks it up later.
        if (stop.Gift != null) ViewCommandExecutor.ShowMachinesOfWarApplyEnhancementPopup(stop.Index, HandleOnEnhancementConfirmed);
        else ViewCommandExecutor.ShowMachinesOfWarEventBattlePreviewPopup(_tier, stop.Index, Menus.MachinesOfWarMap.SaveBeforeBattleData, Menus.MachinesOfWarMap);
    }

    private void HandleOnActiveEnhancementTapped(SceneObject anchor, MachineOfWarActiveEnhancement gift) => Explain(anchor, gift.Config, useUnitEffectTerm: true, gift.Units);

    private void Explain(SceneObject anchor, MachineOfWarEnhancementConfig gift, bool useUnitEffectTerm, List<string>? units = null)
    {
        // The description takes values from this ability, which depends on the player's units as
        // well as on the enhancement.
        var ability = ShowMachinesOfWarApplyEnhancementPopupCommand.GetAbilityConfig(Player.UnitProgression, gift);
        List<IDynamicTooltipComponent> rows =
        [
            new DynamicTooltipTitle(text => KalnLocalization.MachinesOfWar.EnhancementName(text, gift.Type, useUnitEffectTerm)),
            new DynamicTooltipDescription(text => KalnLocalization.MachinesOfWar.EnhancementDescription(text, gift, ability, useUnitEffectTerm)),
        ];
        // The list of heroes is passed for collected enhancements. Without a list, or with an
        // empty one, the separator would stand above nothing.
        if (units is { Count: > 0 })
        {
            rows.Add(new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Classic));
            rows.Add(new DynamicTooltipInfo(text => KalnLocalization.MachinesOfWar.EnhancementUnitInfo(text, units)));
        }
        TooltipManager?.ShowDynamicTooltip(anchor, ArrowPosition.Down, new(rows), replaceExistingTooltip: true);
    }

    private void Go()
    {
        // Ending the animation may have changed the next step.
        if (_sequence != null) FinishSequence();
        else if (_next is { Gift: not null } taken && Event.GetNodeState(taken.Index) == MachineOfWarMapNodeState.Completed) Refresh();
        // Asked after the refresh above, as the run and _next may have changed with it.
        if (Event.IsRunStarted(_tier))
        {
            // The button is hidden at a fork, so null means here that no step is open and the run
            // can be ended.
            if (_next != null) Choose(_next);
            else Menus.MachinesOfWarConfirmation.ExecuteEndRun(EndRun);
        }
        else if (WhyNoRun() is { } reason) FlyoutManager?.ShowGenericMessage(reason, _go.SceneObject);
        else if (_asked is { } asked)
        {
            // A second tap counts only once the price has been on show long enough to be read. An
            // earlier one, such as the end of a double tap, does nothing.
            if (asked.IsRead) StartRun();
        }
        else
        {
            // Starting a run costs a token, so that a second tap has to confirm it.
            _asked = Appearance.Now;
            // These texts last until the next filling, which also clears _asked, so that the words
            // and the state of the confirmation agree.
            _go.Words.Say("UI/MoW_Map_Start_Confirm");
            _below.Say("UI/MoW_Map_Start_Price");
        }
    }

    /// <returns>Why no run can begin; null when one can begin or is going on.</returns>
    private string? WhyNoRun() => Event.IsRunStarted(_tier) ? null : !Event.HasLiveEventState(LiveEventState.Active) ? TermOf(KalnLocalization.LegendaryEvent.EventIsOver)
        : Event.GetStaminaProgression() is var tokens && tokens?.CanSpendDefaultAmount() != true ? EventTokens.GetReason(Player, tokens, Event.GetCurrentLiveEventId(), "UI/MoW_Event_OutOfTokens_Flyout") : null;

    private void StartRun()
    {
        // The answer and the timeout can both come. The first one to reach Finish sets this flag,
        // and the loading popup is closed once.
        var isOver = false;
        // A timeout of 10 seconds is treated like a failure, although the start itself is not
        // withdrawn.
        ViewCommandExecutor.ShowLoadingPopupWithTimeout("UI/MoW_Event_StartRun_InProgress", StartRunTimeoutInS, () => Finish(MowEventActionResult.Failure));
        Event.StartRun(_tier, result =>
        {
            // If the answer comes after the timeout, the run has begun all the same.
            if (!isOver) Finish(result);
            else if (!IsHidden()) Refresh();
        });

        void Finish(MowEventActionResult result)
        {
            if (isOver) return;
            isOver = true;
            ViewCommandExecutor.HideLoadingPopup();
            // The page is refreshed before the message opens. If the page was closed meanwhile,
            // the message still appears, but nothing is filled.
            if (!IsHidden()) Menus.Refresh();
            if (result == MowEventActionResult.Failure) ViewCommandExecutor.ShowSimpleMessagePopup(Failed);
        }
    }

    private void EndRun()
    {
        Event.EndRun();
        // The run is ended before the page is left, so the event's screen opens without it.
        Menus.navigation.LeadBack(ViewCommandExecutor.ShowMachinesOfWarEventScreen);
    }

    // The changes after a battle or an enhancement: first the node itself, then the ways that it opens

    /// <summary>Runs an animation. One without anything to show ends at once.</summary>
    private void Begin(IEnumerator steps)
    {
        // The steps may finish within this call, and then they have already set _sequence to null.
        // Storing the finished routine would leave the field set for good and block refreshes and
        // chests.
        var sequence = Run(steps);
        _sequence = sequence.Done ? null : sequence;
    }

    private IEnumerator ShowWhatHasChanged(BeforeBattleData before)
    {
        // The page stands still for a moment in its old state. After a lost battle this pause and
        // the refresh at the end are all that happens.
        yield return new WaitSeconds(BeforeImprovement);
        if (IsNewlyWon(before))
        {
            // Shards come first, as the battle itself may have completed the machine.
            yield return CountParts(before.CurrentAmountOfUnitShards);
            // The button is null if the map has no such node, and a battle without progress counts
            // as 0 stars.
            var (button, stars) = (_map.GetButton(before.CurrentNodeOrBattleIndex), Event.GetBattleProgress(_tier, before.CurrentNodeOrBattleIndex)?.BattleLevelProgress.level?.stars ?? 0);
            LogStep("StartScreenSequence(5) GoToSequenceState_StarIncrease", "StartScreenSequenceV2(4) GoToSequenceStateV2_StarIncrease");
            // A repeated or weaker result brings no new stars: from 2 to 2 nothing runs, from 1 to
            // 3 two stars are animated.
            if (stars > before.CurrentBattleStars && button != null)
            {
                button.ShowStarSequence(before.CurrentBattleStars, stars);
                // The total now jumps to the true number, in step with the stars on the node.
                ShowStars();
                _starSign.Pop(from: 1.5f);
                // The star row animates by itself, so the routine waits as long as the gained
                // stars take.
                yield return new WaitSeconds(StarRow.GetSeconds(stars - before.CurrentBattleStars));
            }
            // On a map with forks the chest is a node of its own.
            if (!Event.IsV2()) yield return OpenChest();
            yield return Advance(isGift: false);
        }
        (_sequence, _before) = (null, null);
        // The fields were cleared before this, so the page is filled with the present state
        // instead of the old one.
        Refresh();
    }

    /// <summary>Animates the map from the shown state to the present one.</summary>
    private IEnumerator Advance(bool isGift)
    {
        // One reading serves all three steps, so they work towards the same state even if the
        // event changes in between.
        var stops = MachinesOfWarWay.Read(Event, _tier);
        if (isGift) LogStep("StartClaimedEnhancementSequence(3) ShowEnhancementAsCollected");
        // The node itself is completed first, then the ways not taken go dark, and new nodes open
        // last. UnlockNextNodes must stay last, because it replaces the stops from which the roads
        // are drawn.
        yield return _map.ShowChanges(stops, MachineOfWarMapNodeState.Completed);
        if (isGift) LogStep("StartClaimedEnhancementSequence(4) GoToSequenceStateV2_DiscardNodes");
        yield return _map.ShowChanges(stops, MachineOfWarMapNodeState.Discarded);
        // This looks at _isAfterGift instead of isGift, because a chest after an enhancement comes
        // through here without a gift of its own.
        if (_isAfterGift) LogStep("StartClaimedEnhancementSequence(8) GoToSequenceStateV2_UnlockNextNodes");
        else LogStep("StartScreenSequence(7) GoToSequenceState_UnlockNextLevel", "StartScreenSequenceV2(6) GoToSequenceStateV2_UnlockNextNode");
        yield return _map.UnlockNextNodes(stops);
    }

    /// <summary>Opens the chest for the battle, before new nodes are unlocked.</summary>
    private IEnumerator OpenChest()
    {
        while (!IsOnTop) yield return null;
        // The shards must be counted before the claim, which changes them.
        var (parts, isSeen) = (CountOwnParts(), false);
        // When no chest is claimed the routine ends, since the callback that sets isSeen can't be
        // relied on then.
        if (!ViewCommandExecutor.TryClaimMachinesOfWarCampaignChests(null, () => isSeen = true)) yield break;
        LogChest("StartScreenSequence(6) GoToSequenceState_OpenChest");
        while (!isSeen) yield return null;
        yield return ShowWhatChestsBrought(parts);
    }

    /// <param name="partsBefore">The number of the machine's shards before the chests were opened.</param>
    private IEnumerator ShowWhatChestsBrought(int partsBefore)
    {
        // Only chests are passed on, so battles and enhancements keep their old look until
        // Advance.
        yield return _map.ShowChanges(MachinesOfWarWay.Read(Event, _tier).Where(it => it.Chest != null), MachineOfWarMapNodeState.Completed);
        yield return CountParts(partsBefore);
    }

    private int CountOwnParts() => Player.resourceProgression.GetResourceAmount(ResourceCategory.Shards, Event.GetChosenUnit() ?? "");
    private void LogChest(string step) => KalnViewLogger.Log(step, LogTopic.MachinesOfWar, LogLevel.Info, StackDict.New("UnitUnlockCosts", GetUnlockCosts().UnitUnlockCosts?.Amount));

    /// <summary>
    /// Counts the shards on the card from the old number to the present one. With 40 before, 55 now
    /// and costs of 50 it counts to 55 and then greets the machine.
    /// </summary>
    private IEnumerator CountParts(int before)
    {
        var (costs, shards) = GetUnlockCosts();
        // Without costs or without new shards there is nothing to count, and the caller goes on
        // without a pause.
        if (costs == null || shards <= before) yield break;
        KalnViewLogger.Log(
            Event.IsV2() ? "StartScreenSequenceV2(3) GoToSequenceState_UpdateUnitShardProgress" : "StartScreenSequence(4) GoToSequenceState_UpdateUnitShardProgress", LogTopic.MachinesOfWar, LogLevel.Info,
            StackDict.New("CurrentUnlockResourceAmount", shards, "UnitUnlockCosts", costs?.Amount));
        // The routine rests until the card reports the end of its own animation.
        yield return new WaitForCallback(onCounted => _machine.AnimateProgressToValue(shards, onCounted));
        yield return new WaitSeconds(AfterParts);
        if (shards >= costs!.Value.Amount) yield return GreetMachine();
    }

    /// <summary>Shows that the machine is complete and was unlocked.</summary>
    private IEnumerator GreetMachine()
    {
        while (!IsOnTop) yield return null;
        // Set by the callback when the celebration is over; the loop below waits for it.
        var isGreeted = false;
        ViewCommandExecutor.ShowIfNeededUnlockedUnitScreen(() => isGreeted = true, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: false);
        // The machine looks unlocked as soon as the celebration ends.
        _machine.ShowUnitAsUnlocked();
        while (!isGreeted) yield return null;
        yield return new WaitSeconds(AfterParts);
    }

    /// <summary>
    /// A machine must have been chosen, as its id is used without a check. The costs can be null,
    /// which CountParts takes as nothing to count.
    /// </summary>
    private (ResourceAmount? UnitUnlockCosts, int Current) GetUnlockCosts() =>
        MachinesOfWarCommandHelper.GetUnitUnlockCostsAndCurrentResources(Player.UnitProgression.GetUnit(Event.GetChosenUnit()!), Player.resourceProgression);

    private void HandleOnEnhancementConfirmed(int tierIndex, int nodeIndex, Vector3 enhancementSourcePosition)
    {
        LogStep("OnEnhancementConfirmed(1)");
        // The popup may confirm after the page was closed. The next showing reads the present
        // state anyway, so no animation is started.
        if (IsHidden())
        {
            LogStep("OnEnhancementConfirmed(2) - _campaignScreen is null");
            return;
        }
        LogStep("UpdateAfterClaimingEnhancement(1)");
        // Also drops _before and _partsBefore, so that the new animation does not start from
        // values of an earlier one.
        StopSequence();
        _isAfterGift = true;
        // The configuration can be null; ShowClaimedEnhancement then leaves out the flight and
        // still moves the map on.
        Begin(ShowClaimedEnhancement(Event.GetEnhancementConfig(tierIndex, nodeIndex), enhancementSourcePosition));
    }

    /// <param name="onTree">The text for a tier with forks.</param>
    private void LogStep(string step, string onTree) => LogStep(Event.IsV2() ? onTree : step);
    private static void LogStep(string step) => KalnViewLogger.Log(step, LogTopic.MachinesOfWar, LogLevel.Info);

    /// <summary>
    /// Serves for enhancements and, with a null gift, for chests that OnFrame has opened. In both
    /// cases it ends with the map's progress and a refresh.
    /// </summary>
    private IEnumerator ShowClaimedEnhancement(MachineOfWarEnhancementConfig? gift, Vector3 from)
    {
        // ShowNextStep adds a button for each way, so those of the fork just left have to go
        // first.
        GiveBack<MachinesOfWarEventChoiceWidget>(_choice.Transform);
        ShowNextStep(Event.IsRunStarted(_tier));
        // Set if a chest was opened before this. The number of shards from before it is then
        // counted up.
        if (_partsBefore is { } parts) yield return ShowWhatChestsBrought(parts);
        // From here on Fill may update the map again and shows the true number of shards.
        _partsBefore = null;
        // Healing was shown on the heroes already. All other enhancements fly to the list.
        if (gift is { Type: not (MachineOfWarEventEnhancementType.Heal or MachineOfWarEventEnhancementType.Resurrect) })
        {
            yield return new WaitForCallback(onArrived => ShowEnhancementParticles(gift.Type, from, onArrived));
            // The list is rebuilt when the enhancement arrives, so it does not appear there before
            // its flight ends.
            GiveBack<MachinesOfWarEventEnhancementWidget>(_giftColumn);
            ShowActiveEnhancements();
        }
        yield return Advance(isGift: gift != null);
        // Cleared before the refresh, so that OnFrame can look for the next chest or the end of
        // the run.
        _sequence = null;
        Refresh();
    }

    /// <summary>Lets an enhancement fly to the list of the run's enhancements. Calls back even when nothing flies.</summary>
    private void ShowEnhancementParticles(MachineOfWarEventEnhancementType type, Vector3 from, Action onParticlesFinished)
    {
        LogStep("ShowEnhancementParticles(1)");
        var flight = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<AttractedParticles>(10, 10), _giftColumn);
        // The arrival and the timeout both end here, whichever comes first. It also stops the
        // timeout, so the warning is not logged after a normal flight.
        CancelableOneShotCallback end = new(() =>
        {
            StopEnhancementParticlesTimeoutCoroutine();
            LogStep("ShowEnhancementParticles(4) - Particles finished callback");
            onParticlesFinished();
            flight.ReturnToPool();
        });
        // The timeout is started before the flight, so that ending the flight can stop it.
        this.StartCoroutine(EndLate(), ref _timeoutCoroutine);
        flight.Particles.Color = (Color.White, Color.White);
        flight.Show(KalnVisuals.MowEnhancementIcon(type), 1, from, _ =>
        {
            LogStep("ShowEnhancementParticles(2) - Particles finished");
            end.Invoke();
        }, null);

        IEnumerator EndLate()
        {
            yield return new WaitSeconds(LongestFlight);
            KalnViewLogger.Log("ShowEnhancementParticles(3) - Timeout!", LogTopic.MachinesOfWar, LogLevel.Warning);
            // Without this the waiting routine would never go on if the particles did not report
            // back, and _sequence would stay set.
            end.Invoke();
        }
    }

    private void StopEnhancementParticlesTimeoutCoroutine()
    {
        if (_timeoutCoroutine != null) _timeoutCoroutine.StopWrappedCoroutine();
    }

    private static void GiveBack<T>(Transform place) where T : PoolableWidget
    {
        // Inactive widgets are included, as hidden ones would otherwise stay behind under this
        // parent.
        foreach (var widget in place.GetInChildren<T>(inactive: true)) widget.ReturnToPool();
    }

    /// <summary>Ends the animation at once when the player goes on to something else.</summary>
    private void FinishSequence()
    {
        if (_sequence == null) return;
        StopSequence();
        // The values held back are gone, so this shows the final state that the animation was
        // leading to.
        Refresh();
    }

    private void StopSequence()
    {
        // Stops without filling the page. Callers either refresh, fill it anew or hide it
        // afterwards.
        if (_sequence != null) Stop(_sequence);
        StopEnhancementParticlesTimeoutCoroutine();
        (_sequence, _before, _partsBefore) = (null, null, null);
    }

    /// <summary>Opens the chests that the run has reached, unlocks a complete machine, and at last ends a run that can't go on. All this waits while something lies over the page.</summary>
    protected override void OnFrame()
    {
        // While one of these conditions fails, _isDue stays set and the check is repeated in the
        // next frame.
        if (!_isDue || _sequence != null || !IsOnTop) return;
        // Cleared before the work, so that the check runs once for each filling and not in every
        // frame.
        _isDue = false;
        // ShowChange reads this flag. It turns true when the claim has returned, so a callback
        // from within the claim starts no animation.
        var isOpened = false;
        // The page is filled again while the chest covers it, so that the old number of shards is kept.
        _partsBefore = CountOwnParts();
        // ShowChange is called back after the chest and runs ShowClaimedEnhancement without a
        // gift.
        isOpened = ViewCommandExecutor.TryClaimMachinesOfWarCampaignChests(null, ShowChange);
        // Without a chest nothing must be held back, or Fill would leave the map as it is.
        if (!isOpened) _partsBefore = null;
        else
        {
            LogChest(
                _isAfterGift ? "StartClaimedEnhancementSequence(5) GoToSequenceState_OpenChest"
                : Event.IsV2() ? "StartScreenSequenceV2(5) GoToSequenceState_OpenChest" : "StartScreenSequence(6) GoToSequenceState_OpenChest");
            // The unlocking and the end of the run wait. The animation after the chest ends with a
            // refresh, which sets _isDue again and leads back here until no chest is left.
            return;
        }
        ViewCommandExecutor.ShowIfNeededUnlockedUnitScreen(() =>
        {
            if (IsHidden()) return;
            // Called without a number, so the card shows the present state of the machine, which
            // may just have been unlocked.
            _machine.Show();
            if (!Event.IsRunStarted(_tier)) return;
            if (_isAfterGift) LogStep("StartClaimedEnhancementSequence(9) GoToSequenceState_CheckForRunEnd");
            else LogStep("StartScreenSequence(7) GoToSequenceState_CheckForRunEnd", "StartScreenSequenceV2(7) GoToSequenceState_CheckForRunEnd");
            // The end of the run comes last, after all rewards have been seen. Whether the run is
            // over is passed on, and EndRun is what follows.
            Menus.MachinesOfWarConfirmation.TryExecuteEndedRun(Event.IsRunOver(), EndRun);
        }, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: true);

        void ShowChange()
        {
            // The map only has to be animated when a chest was opened.
            if (isOpened && !IsHidden()) Begin(ShowClaimedEnhancement(null, default));
        }
    }
}

/// <summary>An enhancement of the run, with a number when there are several of the same kind.</summary>
public sealed class MachinesOfWarEventEnhancementWidget : PoolableWidget
{
    private Image _icon = null!;
    private CountDot _stack = null!;
    private Action<SceneObject, MachineOfWarActiveEnhancement> _onTap = null!;
    private MachineOfWarActiveEnhancement _gift = null!;

    public void Show(MachineOfWarActiveEnhancement gift, Action<SceneObject, MachineOfWarActiveEnhancement> onTap)
    {
        (_gift, _onTap) = (gift, onTap);
        _icon.Sprite = KalnVisuals.MowEnhancementIcon(gift.Config.Type);
        // A single enhancement passes 0 instead of 1, so that a number stands for two or more.
        _stack.Show(gift.Stack > 1 ? gift.Stack : 0);
    }

    protected override void Build()
    {
        _icon = Shape.New<Image>("Gift", "icon", this).Stretch();
        // The widget is pooled and built once, so the tap reads the fields, which hold the latest
        // enhancement, instead of capturing one.
        _icon.Tell(() => _onTap(SceneObject, _gift));
        _stack = CountDot.On(this, 8, 8);
    }
}

/// <summary>The button for one of the ways at a fork.</summary>
public sealed class MachinesOfWarEventChoiceWidget : PoolableWidget
{
    private Image _sign = null!;
    private TextLabel _name = null!;
    private Localize _about = null!;
    /// <summary>
    /// Replaced by every Show, so that a reused button leads to its present way.
    /// </summary>
    private Action _choose = null!;

    internal void Show(MachinesOfWarStop way, (string Term, string Number) name, Action<MachinesOfWarStop> onChosen, IUnitProgression units)
    {
        _choose = () => onChosen(way);
        // A battle has no description. The text is switched off, as a reused widget might still
        // show that of an earlier enhancement.
        _about.SceneObject.SetActive(way.Gift != null);
        if (way.Gift != null) KalnLocalization.MachinesOfWar.EnhancementDescription(_about, way.Gift, ShowMachinesOfWarApplyEnhancementPopupCommand.GetAbilityConfig(units, way.Gift), useUnitEffectTerm: false);
        // An enhancement shows its own sign, a challenge the devil and any other battle the sword.
        _sign.Sprite = way.Gift is { } gift ? KalnVisuals.MowEnhancementSign(gift.Type) : Theme.Icon(way.Battle?.CampaignBattleType == CampaignBattleType.challenge ? "devil" : "sword");
        _name.Say(name.Term, ("INDEX", name.Number));
        // The label's parent gets a name with the node's index, which tells the ways apart in the
        // scene.
        _name.Transform.Parent!.SceneObject.Name = $"Way{way.Index}";
    }

    protected override void Build()
    {
        this.AsStack(8);
        // The call goes through a lambda because _choose is not set yet at this time. The icon and
        // the label are then taken from the finished button; its own image is its background and
        // must be passed over.
        var button = Act(" ", "button.info", this, () => _choose(), "sword").Main();
        (_sign, _name) = (button.GetInChildren<Image>(inactive: true).First(it => it != button.Get<Image>()), button.GetInChildren<TextLabel>(inactive: true)[0]);
        var about = Text("", "caption.center", this);
        (about.Wrap, _about) = (true, about.SceneObject.Add<Localize>());
    }
}
