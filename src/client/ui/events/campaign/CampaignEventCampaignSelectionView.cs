/*
 * Lets the player choose one of an event's campaigns, in a view with a row of portraits and a
 * popup that asks once more. The view's Show reads the event progression, settles which campaign
 * is Chosen and fills in stars, medals, rewards and required heroes for it. A tap on a portrait
 * only changes Chosen and refreshes the menus; nothing is committed there. The popup sends the
 * choice, and its answer and its timeout meet in the local function Finish. Both take the boss
 * picture from GetBoss and send the player to a hero's shards through FindHero.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The menu is created at the first access and kept in the property's backing field, so later
    /// reads return the same one.
    /// </summary>
    public IMenu<CampaignEventConfirmSelectionPopup> campaignEventConfirmSelection => field ??= Create<CampaignEventConfirmSelectionPopup>();
}

/// <summary>The campaigns of an event, by whoever waits at their end. Of the one in front it tells what was won in it and who is needed.</summary>
public sealed class CampaignEventCampaignSelectionView : Behaviour
{
    /// <summary>
    /// The highest star count is the number of battles times StarsPerBattle, so 12 battles give 36.
    /// MostRewards cuts the reward list after it has been sorted.
    /// </summary>
    private const int StarsPerBattle = 3, MostRewards = 5;
    /// <summary>
    /// PortraitSize is an upper limit that Show lowers for long rows. Edge is the sheet's padding
    /// at the left and the right, so the size calculation subtracts it twice.
    /// </summary>
    private const float PortraitSize = 176, PortraitGap = 24, Edge = 36;

    private MenuSystems _menus = null!;
    private WidgetList<CampaignPortraitContainerWidget> _portraits = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private WidgetList<CampaignHeroUnlockWidget> _needed = null!;
    private SceneObject _neededRow = null!, _rewardsRow = null!;
    private TextLabel _title = null!, _description = null!, _faction = null!;
    private Image _factionSign = null!;
    private Fact _stars = null!, _medals = null!, _lightning = null!;
    private CampaignRestrictionsButton _heroes = null!;

    private ICampaignEventProgression Event => _menus.Player.CampaignEventProgression;

    /// <summary>None without an event.</summary>
    public string? Chosen { get; private set; }

    /// <summary>
    /// Builds the sheet with empty texts, which Show fills later. The tap handlers read Chosen when
    /// they run, so they follow the selection without being registered again.
    /// </summary>
    public static CampaignEventCampaignSelectionView Create(IWidgetOwner owner, EngineObject parent, MenuSystems menus, Action<string> onPreview)
    {
        var sheet = Stack(parent, 18, "sheet");
        sheet.Padding = new(Edge, Edge, 32, 32);
        var it = sheet.SceneObject.Add<CampaignEventCampaignSelectionView>();
        it._menus = menus;
        var row = Row(sheet, PortraitGap);
        row.ChildAlignment = Align.MiddleCenter;
        it._portraits = new(owner, row, PortraitSize, PortraitSize);
        it._title = Text("", "title.center", sheet);
        var faction = Row(sheet, 10);
        faction.ChildAlignment = Align.MiddleCenter;
        (it._factionSign, it._faction) = (Sign("flag", "white", faction, 34), Text("", "body", faction));
        faction.ExplainPeople(() => it.Event.GetFactionId(it.Chosen));
        it._description = Text("", "body.center", sheet);
        var facts = Row(sheet, 14);
        facts.ChildAlignment = Align.MiddleCenter;
        it._stars = Fact.Create("star", "gold", facts).Explain("UI/HeroDetailsScreen_Stars_Tooltip_Title", "UI/CampaignScreen_Stars_How");
        it._medals = Fact.Create("medal", "gold", facts, it.ExplainMedals);
        it._lightning = Fact.Create("energy", "gold", facts).Explain("CampaignEvents/Ce_BPP_Tooltip_LV_Header", "Quests/Counts_WinLightningVictories");
        // The heroes are listed for the standard road. Chosen may be read without a check because
        // Show hides the whole sheet while it is null.
        it._heroes = CampaignRestrictionsButton.Create(
            facts, anchor => menus.TooltipManager?.ShowCharacterRestrictionForCampaignEvent(anchor, it.Event, menus.Player.UnitProgression, it.Chosen!, CampaignEventDifficultyMode.Standard));
        var rewards = Row(sheet, 20);
        rewards.ChildAlignment = Align.MiddleCenter;
        it._rewardsRow = rewards.SceneObject;
        Text("UI/BattlePreviewPopup_Rewards", "caption", rewards);
        it._rewards = new(owner, Row(rewards, 16), CampaignHeroUnlockWidget.Size, CampaignHeroUnlockWidget.Size);
        var needed = Row(sheet, 20);
        (needed.ChildAlignment, it._neededRow) = (Align.MiddleCenter, needed.SceneObject);
        Text("CampaignEvents/Ce_Screen_Needed", "caption", needed);
        it._needed = new(owner, Row(needed, 20), CampaignHeroUnlockWidget.Size, CampaignHeroUnlockWidget.Size);
        Act("CampaignEvents/Ce_Screen_Preview", "button.primary", sheet, () => onPreview(it.Chosen!), "map").Main();
        return it;
    }

    public void Show()
    {
        // What is new comes first.
        var campaigns = Event.GetSelectableCampaigns().OrderByDescending(it => it == Event.GetNewEventCampaignId()).ToList();
        // An earlier selection survives a refresh as long as the campaign can still be chosen.
        // Otherwise the first one is taken, which is the new campaign if there is one, or null for
        // an empty list.
        if (Chosen == null || !campaigns.Contains(Chosen)) Chosen = campaigns.FirstOrDefault();
        SceneObject.SetActive(Chosen != null);
        // However many there are, all are in sight.
        var size = MathF.Min(PortraitSize, (PageLayout.Width - 2 * Edge + PortraitGap) / Math.Max(1, campaigns.Count) - PortraitGap);
        // A row of n portraits has n - 1 gaps, so one gap is added to the width before dividing
        // and taken off each share. With a page width of 1000 and 6 campaigns this gives (1000 -
        // 72 + 24) / 6 - 24, about 134.7; with 3 it would be 293.3, so the limit of 176 holds.
        foreach (var campaign in campaigns)
            _portraits.Add().Size(size, size).Show(GetBoss(Event, campaign), isNew: campaign == Event.GetNewEventCampaignId(), isSelected: campaign == Chosen, () => Select(campaign));
        if (Chosen is not { } chosen) return;
        _title.Say(KalnLocalization.CampaignEvent.GetCampaignEventTitleTerm(chosen));
        var faction = Event.GetFactionId(chosen);
        _factionSign.Sprite = KalnVisuals.FactionSprite(faction);
        _faction.Say(KalnLocalization.Units.FactionNameTerm(faction));
        _description.Say($"Campaigns/Event_{Event.GetCampaignId(CampaignEventDifficultyMode.Standard, chosen)}_description");
        var battles = GetBattles(chosen);
        Say(_stars, battles.Sum(it => it.State.Stars), battles.Count * StarsPerBattle);
        // Only gold medals are counted here. The second number covers just the battles that have
        // gold loot, so it can be lower than the number of battles.
        Say(_medals, CountMedals(Medal.Gold), CountMedals(Medal.Gold, all: true));
        Say(_lightning, battles.Count(it => it.State.LightningVictoryAchieved), battles.Count);
        _heroes.Show(new(Event.GetCampaignEligibleUnitAmount(CampaignEventDifficultyMode.Standard, chosen), null));
        // GetRewards sorts heroes to the front before it cuts the list to five, so a hero from a
        // late battle is not crowded out by other rewards. The list is made once because both its
        // count and its items are needed.
        var left = GetRewards(battles, chosen).ToList();
        _rewardsRow.SetActive(left.Count > 0);
        foreach (var reward in left) _rewards.Add().Show(reward, new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount });
        // The heroes come from the extremis road, although the numbers of eligible heroes above
        // are for the standard road. Without restrictions the list is empty and its row is hidden.
        var needed = Event.GetCampaignRestrictions(CampaignEventDifficultyMode.Extremis, chosen)?.RequiredUnits ?? [];
        _neededRow.SetActive(needed.Count > 0);
        foreach (var unit in needed) _needed.Add().Show(unit, _menus.Player.UnitProgression.HasUnitUnlocked(unit), (id, _) => FindHero(_menus, id, _menus.Refresh), required: true);

        // The flag is true once everything is reached, as with 36 of 36. It is also true for 0 of
        // 0, for example when no battle has gold loot.
        static void Say(Fact fact, int has, int most) => fact.Say(has == most, text => KalnLocalization.CampaignEvent.SelectionScreenStat(text, has, most));
    }

    /// <summary>What its battles give, each kind once. Heroes come first.</summary>
    private IEnumerable<Reward> GetRewards(List<CampaignEventBattleData> battles, string campaign) => battles
        .SelectMany(it => Event.PossibleRewardsLeftForLocation(it.Config.Location, campaign)).Select(it => it.Reward).OfType<Reward>()
        .DistinctBy(it => (it.Type, it.ResourceCategory, it.Id)).OrderByDescending(it => it.HeroOf() != null).Take(MostRewards);

    /// <summary>
    /// Chosen has to change before the refresh, because filling the view again reads it. A tap on
    /// the selected portrait changes nothing and causes no refresh.
    /// </summary>
    private void Select(string campaign)
    {
        if (campaign == Chosen) return;
        Chosen = campaign;
        _menus.Refresh();
    }

    /// <summary>
    /// The standard road comes first. The sorting in GetRewards keeps this order among equals, so
    /// rewards of the standard road are kept before those of the extremis road.
    /// </summary>
    private List<CampaignEventBattleData> GetBattles(string campaign) =>
        [.. Event.GetBattles(CampaignEventDifficultyMode.Standard, campaign).Values, .. Event.GetBattles(CampaignEventDifficultyMode.Extremis, campaign).Values];

    /// <summary>Of the chosen campaign; before that, of the one in front.</summary>
    internal static string? GetBoss(ICampaignEventProgression campaignEvent) =>
        GetBoss(campaignEvent, campaignEvent.GetEventCampaignId() ?? campaignEvent.GetNewEventCampaignId() ?? campaignEvent.GetSelectableCampaigns().FirstOrDefault());

    /// <summary>
    /// The boss is that of the last battle on the standard road, so this relies on the battles
    /// being listed in their order. The result is null when there is no battle or the battle has no
    /// boss.
    /// </summary>
    internal static string? GetBoss(ICampaignEventProgression campaignEvent, string? campaign) =>
        campaignEvent.GetBattles(CampaignEventDifficultyMode.Standard, campaign).Values.LastOrDefault() is { } last ? campaignEvent.GetBoss(last.Config)?.VisualId : null;

    /// <summary>A better medal counts for the lower ones as well.</summary>
    /// <param name="all">Also those that are still to be won.</param>
    private Dictionary<Medal, int> CountMedals(bool all) => ((Medal[])[Medal.Bronze, Medal.Silver, Medal.Gold]).ToDictionary(medal => medal, medal => CountMedals(medal, all));

    /// <summary>
    /// A battle without loot for the medal is left out of both numbers, so the won medals cannot
    /// exceed the possible ones. If three battles offer every medal and were won with gold, silver
    /// and none, the counts are 2 for bronze, 2 for silver and 1 for gold. Chosen must be set.
    /// </summary>
    private int CountMedals(Medal medal, bool all = false) => GetBattles(Chosen!).Count(it => !string.IsNullOrEmpty(medal switch
    {
        Medal.Bronze => it.Config.MasteryLoot?.bronzeMedal, Medal.Silver => it.Config.MasteryLoot?.silverMedal, _ => it.Config.MasteryLoot?.goldMedal,
    }) && (all || it.State.Medal >= medal));

    /// <summary>Where the shards of a hero are. It closes all popups.</summary>
    /// <param name="onBack">Not called for whoever goes to one of the places.</param>
    internal static void FindHero(MenuSystems menus, string unitId, Action onBack)
    {
        // Both callbacks share this variable. It has to be set by hideParent before onClose runs,
        // or onBack would open the former popup over the place the player went to.
        var isLeaving = false;
        menus.viewCommandExecutor.ShowWhereToFindResourcePopup(menus.Player.UnitProgression.GetUnit(unitId), ResourceCategory.Shards, unitId, hideParent: () => isLeaving = true, onClose: () =>
        {
            if (!isLeaving) onBack();
        });
    }

    private void ExplainMedals(SceneObject anchor) => _menus.TooltipManager?.ShowDescription(
        anchor, ArrowPosition.Down, text => KalnLocalization.CampaignEvent.CampaignSelectionMedalTooltip(text, CountMedals(all: false), CountMedals(all: true)));
}

/// <summary>A campaign that can be chosen, with the boss at its end.</summary>
public sealed class CampaignPortraitContainerWidget : PoolableWidget
{
    private Image _boss = null!, _frame = null!;
    private SceneObject _new = null!;
    /// <summary>
    /// Replaced by each Show, while the tap handler is registered once in Build and reads this
    /// field when tapped. A reused widget therefore calls the action of the campaign it shows now.
    /// </summary>
    private Action _onTapped = null!;

    public void Show(string? bossId, bool isNew, bool isSelected, Action onTapped)
    {
        _onTapped = onTapped;
        // Without a boss the sprite is cleared, since a pooled widget may still hold the picture
        // of another campaign.
        _boss.Sprite = bossId == null ? null : RewardWidget.PictureOf(bossId);
        _boss.Color = isSelected ? Color.White : new(0.55f, 0.58f, 0.7f);
        _frame.Style(isSelected ? "frame.highlight" : "frame");
        _new.SetActive(isNew);
    }

    protected override void Build()
    {
        _boss = Shape.New<Image>("Boss", "", this).Stretch();
        _frame = Shape.New<Image>("Frame", "frame", _boss).Stretch(-4, -4, -4, -4);
        // The frame lies over the boss picture and would otherwise catch the taps meant for it.
        _frame.RaycastTarget = false;
        _new = Ribbon("CampaignEvents/Ce_Screen_New", "green", this, Align.LowerCenter, 0, -16, 130, 48).SceneObject;
        _boss.Tap(() => _onTapped());
    }
}

/// <summary>The last question before a campaign is chosen: there is no way back during the event.</summary>
public sealed class CampaignEventConfirmSelectionPopup : PanelPopup
{
    private const float SelectCampaignTimeout = 10;

    private const float HeaderSize = 300;

    private Image _header = null!;
    private TextLabel _title = null!, _subtitle = null!;
    private WidgetList<CampaignHeroUnlockWidget> _needed = null!;
    private CampaignRestrictionsButton _heroes = null!;
    /// <summary>
    /// The arguments of the last Show are kept, so that ShowAgain can repeat it and Choose knows
    /// what to send.
    /// </summary>
    private string _eventCampaignId = "";
    private Action _onChosen = null!;

    private ICampaignEventProgression Event => Menus.Player.CampaignEventProgression;

    /// <param name="onChosen">The campaign is open.</param>
    public void Show(string eventCampaignId, Action onChosen)
    {
        // Show also runs again after a visit to a hero's shards. Without this the required heroes
        // would be added to those of the previous run.
        ReturnAllTrackedInstancesToPool();
        (_eventCampaignId, _onChosen) = (eventCampaignId, onChosen);
        var units = Menus.Player.UnitProgression;
        var needed = Event.GetCampaignRestrictions(CampaignEventDifficultyMode.Extremis, eventCampaignId)?.RequiredUnits ?? [];
        var boss = CampaignEventCampaignSelectionView.GetBoss(Event, eventCampaignId);
        // The header is hidden without a boss, so the picture of an earlier campaign does not stay
        // in sight.
        _header.SceneObject.SetActive(boss != null);
        if (boss != null) _header.Sprite = Art.PortraitArt.Get(Art.UnitArt.Look(boss), 512, clear: true);
        _title.Say(KalnLocalization.CampaignEvent.GetCampaignEventTitleTerm(eventCampaignId));
        _subtitle.Say(KalnLocalization.CampaignEvent.CampaignSelectionConfirmationSubtitle, needed.Count(units.HasUnitUnlocked), needed.Count);
        // FindHero closes this popup too, so its way back is to open it anew with the remembered
        // arguments.
        foreach (var unit in needed) _needed.Add().Show(unit, units.HasUnitUnlocked(unit), (id, _) => CampaignEventCampaignSelectionView.FindHero(Menus, id, ShowAgain), required: true);
        _heroes.Show(new(Event.GetCampaignEligibleUnitAmount(CampaignEventDifficultyMode.Standard, eventCampaignId), null));
        AnimateShow();
    }

    /// <summary>The event may have ended while the player looked elsewhere.</summary>
    private void ShowAgain()
    {
        if (Event.IsLiveEventActive()) Show(_eventCampaignId, _onChosen);
    }

    protected override void Build()
    {
        var header = Shape.New<RectTransform>("Header", "", Body).Size(0, HeaderSize);
        Light("enemy/55", header, Align.MiddleCenter, 0, 0, HeaderSize * 2, HeaderSize * 1.6f);
        _header = Picture(null, header, Align.MiddleCenter, 0, 0, HeaderSize, HeaderSize);
        _title = Text("", "title.center", Body);
        Text("CampaignEvents/Ce_ConfirmPopup_Text", "body.center", Body);
        var row = Row(Body, 24);
        row.ChildAlignment = Align.MiddleCenter;
        _needed = new(this, row, CampaignHeroUnlockWidget.Size, CampaignHeroUnlockWidget.Size);
        _subtitle = Text("", "caption.center", Body);
        var heroes = Row(Body);
        heroes.ChildAlignment = Align.MiddleCenter;
        _heroes = CampaignRestrictionsButton.Create(
            heroes, anchor => TooltipManager?.ShowCharacterRestrictionForCampaignEvent(anchor, Event, Menus.Player.UnitProgression, _eventCampaignId, CampaignEventDifficultyMode.Standard));
        var buttons = Row(Body, 16);
        Act(KalnLocalization.Ui.Button_Cancel, "button", buttons, AnimateHide).Main().Grow();
        Act("CampaignEvents/Ce_ConfirmPopup_Confirm", "button.primary", buttons, Choose).Main().Grow().SceneObject.Add<Irrevocable>();
    }

    private void Choose()
    {
        // A tap right after opening may still belong to the tap that opened the popup, and the
        // choice cannot be undone.
        if (HasJustOpened) return;
        var isOver = false;
        ImmediatelyHide();
        // The loading popup opens before the request is sent, because Finish hides it and the
        // answer may come at any time after that.
        ViewCommandExecutor.ShowLoadingPopupWithTimeout("CampaignEvents/Ce_Campaign_Selection_Loading", SelectCampaignTimeout, () => Finish(false));
        // The callback carries no result, so success is read from the event itself.
        Event.SelectCampaignEvent(_eventCampaignId, () => Finish(Event.HasSelectedCampaign()));

        // Runs for the answer and for the timeout, in either order. An answer in time closes the
        // loading popup and calls _onChosen; a first failure shows the error. A success after the
        // timeout closes this popup if it is open again and reports the choice later, while a
        // second failure stays silent.
        void Finish(bool isChosen)
        {
            if (isChosen && isOver)
            {
                // Whoever was told that it failed may be asking again.
                if (!IsHidden()) ImmediatelyHide();
                Menus.TellWhenReady(_onChosen);
            }
            else if (isChosen) ViewCommandExecutor.HideLoadingPopupAfter(_onChosen);
            else if (!isOver) ViewCommandExecutor.ShowLoadingErrorPopup("CampaignEvents/Ce_Generic_Error");
            // Set last, because the cases above need to know whether an earlier call has already
            // ended the wait.
            isOver = true;
        }
    }
}
