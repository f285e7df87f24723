/*
 * Presents one guild with its facts, members, join requests and edit form, and holds the developer
 * commands that start a war or its preparation. Show resets the popup, subscribes to guild changes
 * and draws what a DisplayableGuild knows; the members tab then loads the full GuildState, which
 * UpdateUiWithFullGuildState draws over it. _displayableGuild tells which guild is meant,
 * _currentlyLoadedGuildState keeps its full data, and _memberElements finds the rows of the open
 * tab by user id. Answers can come late, so loading is marked for each tab with the guild's id,
 * and an answer about another guild is dropped. The subscription ends when hiding starts or the
 * popup is destroyed.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildDetailsPopup> guildDetails => field ??= Create<GuildDetailsPopup>(it => it.Init(Player));
}

/// <summary>A guild with its members and the button to join or leave it. Members with the necessary role answer requests here and edit the guild.</summary>
public sealed class GuildDetailsPopup : KalnBasePopup, IGuildStateChangedListener
{
    private const int MembersTabIndex = 0, RequestsTabIndex = 1, Sorting = 838;
    private const float EmblemSize = 250, LoadingSize = 400, FlagWidth = 72, SecondsBetweenAnswers = 0.4f;

    /// <summary>
    /// The rows on show by user id. Both tabs use it, since only one of them fills the list at a
    /// time, and it has to be cleared whenever the rows go back to the pool.
    /// </summary>
    private readonly Dictionary<string, GuildDetailsMemberElementWidget> _memberElements = [];

    /// <summary>The id of the guild for which each tab is loading data; null when it is not loading.</summary>
    private readonly string?[] _currentlyLoadingGuildId = new string?[2];
    private UserProgression _player = null!;
    private PageLayout _layout = null!;
    private TextLabel _title = null!, _guildNameLabel = null!, _guildDescriptionLabel = null!, _guildTagLabel = null!, _guildJoinCriteriaLabel = null!, _guildMinPowerLevelLabel = null!;
    private TextLabel _guildMemberAmountLabel = null!, _guildWarPosition = null!, _totalPlayerPower = null!, _guildBossSeasonPosition = null!, _guildLevel = null!;
    private GuildEmblemWidget _guildEmblemWidget = null!;
    private SelectableFlagElement _flagElement = null!;
    private Localize _guildXp = null!;
    private RectProgressBar _guildXpProgressBar = null!;
    private Image _maxLevel = null!;
    private SceneObject _guildLevelContainer = null!, _details = null!, _editGuildContainer = null!, _emptyRequestsContainer = null!;
    private UI_Tabs _uiTabs = null!;
    private WidgetList<GuildDetailsMemberElementWidget> _members = null!;
    private LoadingViewManager _loading = null!;
    private Button _cheatWar = null!, _copyId = null!, _editGuildButton = null!, _joinButton = null!, _leaveButton = null!, _joinCooldownButton = null!;
    private Countdown _joinCooldownTimer = null!;
    /// <summary>
    /// Made at the first EditGuild and used again later. Until then it is null, which
    /// SetNameErrorMessage and KeepName allow for.
    /// </summary>
    private EditGuildWidget? _editGuildInstance;
    private DisplayableGuild _displayableGuild = new();
    /// <summary>
    /// Null until the full data of the guild on show have come. Show resets it, so that the members
    /// of the guild before are not drawn for the new one.
    /// </summary>
    private GuildState? _currentlyLoadedGuildState;
    private bool _meetsMinLevelCriteria, _isListening;
    /// <summary>
    /// The moment from which IsSecondTap lets a tap through again. The join, accept and reject
    /// buttons share it, so a tap on one also holds back the others.
    /// </summary>
    private float _answersFrom;

    /// <summary>
    /// Set by Show, and turned on later if the player joins the guild on show. When the player is
    /// left without a guild the popup closes instead of turning this off.
    /// </summary>
    public bool ShowsMyGuild { get; private set; }

    private IGuildProgression Guild => _player.guildProgression;
    private string GuildId => _displayableGuild.Id ?? "";
    private bool IsFull => _displayableGuild.IsFull();

    public void Init(UserProgression player) => _player = player;

    /// <summary>
    /// ShowsMyGuild and the reset of the loaded state have to come before UpdateUi, which reads the
    /// one and may open the members tab, where the other would be drawn.
    /// </summary>
    public void Show(DisplayableGuild displayableGuild)
    {
        ClearView();
        _currentlyLoadedGuildState = null;
        ShowsMyGuild = displayableGuild.IsMyGuild;
        Listen(true);
        ShowPanel(isEditing: false, isForward: null);
        UpdateUi(displayableGuild);
        AnimateShow();
        // The tab of the last opening may still be chosen. If it is the members tab, it is filled
        // directly; otherwise choosing it leads to ShowMembersTab through HandleOnTabChosen.
        // UpdateUi may have begun the loading already, in which case BeginToLoad stops a second
        // request.
        if (_uiTabs.CurrentTab == MembersTabIndex) ShowMembersTab();
        else _uiTabs.SetActiveTab(MembersTabIndex);
    }

    /// <summary>
    /// The list is asked for again only in the requests tab; otherwise the head and the buttons are
    /// redrawn from the data at hand.
    /// </summary>
    public void Refresh()
    {
        if (_uiTabs.CurrentTab == RequestsTabIndex) LoadRequests();
        UpdateUi(_displayableGuild);
    }

    /// <summary>
    /// Another tab is always chosen, but the current one is filled again only with forceSelectTap,
    /// so that UpdateUi can ask for the members tab without reloading it each time.
    /// </summary>
    public void SelectTab(int tabIndex, bool forceSelectTap)
    {
        if (tabIndex != _uiTabs.CurrentTab) _uiTabs.SetActiveTab(tabIndex);
        else if (forceSelectTap) HandleOnTabChosen(tabIndex);
    }

    public void Close() => AnimateHide();

    /// <summary>
    /// An id without a row is ignored, so the call does no harm when the row has gone already.
    /// </summary>
    public void RemoveGuildMemberFromList(string memberId)
    {
        if (_memberElements.Remove(memberId, out var element)) element.ReturnToPool();
    }

    /// <summary>
    /// Takes the new data from the player's current guild. A row whose id is not among its members,
    /// such as that of a join request, is left as it is.
    /// </summary>
    public void UpdateGuildMemberInternally(string memberId)
    {
        // The own row is updated as well: after making another member the leader the player has a new role.
        foreach (var (id, element) in _memberElements)
            if (Guild.GetCurrentGuildState()?.GetGuildMember(id) is { } member && (id == memberId || member.IsMe)) ShowMember(element, member);
    }

    public void SetNameErrorMessage(KalnLocalization.LocalizeCallback localizeCallback)
    {
        if (_editGuildInstance != null) _editGuildInstance.SetNameErrorMessage(localizeCallback);
    }

    /// <summary>Sets the name back after another member has changed it meanwhile.</summary>
    public void KeepName()
    {
        if (_editGuildInstance != null && Guild.GetCurrentGuildState() is { } guild) _editGuildInstance.KeepName(guild.Name ?? "");
    }

    public void HideEditGuildPanel() => ShowPanel(isEditing: false, isForward: false);

    /// <summary>
    /// There are three outcomes. The player's present guild is drawn if it is the one on show or if
    /// the popup showed the own guild before; thus joining the guild on show turns it into the own
    /// one. If the player has no guild any more, a popup of the own guild closes. Otherwise a
    /// foreign guild stays on show, and only its head and buttons are redrawn, since the player may
    /// now be able to join it or no longer be.
    /// </summary>
    public void HandleOnGuildStateChanged(bool gotKickedOut)
    {
        if (IsHidden()) return;
        if (Guild.GetCurrentGuildState() is { } guild && (ShowsMyGuild || guild.Id == _displayableGuild.Id))
        {
            ShowsMyGuild = true;
            UpdateUiWithFullGuildState(guild);
        }
        else if (ShowsMyGuild) Close();
        else UpdateUi(_displayableGuild);
    }

    public override void HandleOnBackButtonPressed()
    {
        if (_editGuildContainer.ActiveSelf) HideEditGuildPanel();
        else base.HandleOnBackButtonPressed();
    }

    internal override void Make()
    {
        BuildCanvas(Sorting);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        ScreenVisibility.OverlayType = OverlayType.Opaque;
        // Takes the taps that hit nothing else on the popup, so that they do not reach what lies
        // behind it.
        Shape.New<HitArea>("Blocker", "", this).Stretch().RaycastTarget = true;
        Shape.New<Image>("Ground", "ground", this).Stretch().Sprite = Sprite.White;
        Light("own/26", this, Align.UpperCenter, 0, 500, 2200, 1700);
        _layout = PageLayout.Create(this);
        (_layout.HasBars, _layout.HasTop) = (false, true);
        _layout.AddWayBack(HandleOnBackButtonPressed);
        _title = Text("UI/GuildsScreen_Details_Title", "title", _layout.Top).Rim();
        BuildHead(_layout.Head);
        BuildDetails(_layout.Body);
        // Scroll returns the content, but the scroll view around it is kept, so that switching it
        // off hides the whole form. EditGuild later puts the form into the content.
        _editGuildContainer = Scroll(_layout.Body).GetInParents<ScrollRect>(true)!.SceneObject;
    }

    /// <summary>
    /// Listening ends when hiding starts and not when it is finished, so a guild change no longer
    /// redraws a popup that is on its way out.
    /// </summary>
    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        Listen(false);
    }

    /// <summary>
    /// The dictionary has to forget the rows together with their return; a later update by id would
    /// otherwise draw on a row that may already show somebody else.
    /// </summary>
    protected override void ReturnAllTrackedInstancesToPool()
    {
        base.ReturnAllTrackedInstancesToPool();
        _memberElements.Clear();
    }

    protected override void OnDestroyed()
    {
        // _player is null if Init has not run, and Listen reaches the progression through it.
        if (!Globals.ApplicationQuit && _player != null) Listen(false);
        base.OnDestroyed();
    }

    /// <summary>
    /// Calls that change nothing return at once. Show may therefore run while the popup is open,
    /// and both OnStartedHiding and OnDestroyed may end the listening. Whatever is added here has
    /// to be removed below as well.
    /// </summary>
    private void Listen(bool isOn)
    {
        if (isOn == _isListening) return;
        _isListening = isOn;
        if (isOn)
        {
            Guild.AddGuildStateChangeListener(this);
            Guild.OnGuildJoinRequestsUpdated += HandleOnJoinRequestsUpdated;
            Guild.OnGuildJoinedOrLeaved += HandleOnJoinedOrLeaved;
            return;
        }
        Guild.RemoveGuildStateChangeListener(this);
        Guild.OnGuildJoinRequestsUpdated -= HandleOnJoinRequestsUpdated;
        Guild.OnGuildJoinedOrLeaved -= HandleOnJoinedOrLeaved;
    }

    private void HandleOnJoinedOrLeaved(JoinOrLeave change) => HandleOnGuildStateChanged(false);

    /// <summary>
    /// The event carries no data: the head is redrawn from the loaded state, and an open requests
    /// tab asks for its list again.
    /// </summary>
    private void HandleOnJoinRequestsUpdated()
    {
        if (_currentlyLoadedGuildState != null) UpdateUiWithFullGuildState(_currentlyLoadedGuildState);
        if (_uiTabs.CurrentTab == RequestsTabIndex) LoadRequests();
    }

    // The guild's data

    private void BuildHead(RectTransform head)
    {
        var row = Row(head, 24);
        var emblem = Shape.New<RectTransform>("Emblem", "", row).Size(EmblemSize, EmblemSize);
        Light("own/60", emblem, Align.MiddleCenter, 0, 0, 600, 600);
        _guildEmblemWidget = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), emblem);
        At(_guildEmblemWidget, Align.MiddleCenter, 0, 0, EmblemSize, EmblemSize);
        var words = Stack(row, 10).Grow();
        _guildNameLabel = Text("", "display", words).Rim(4);
        (_guildNameLabel.MinSize, _guildNameLabel.MaxSize, _guildNameLabel.Wrap, _guildNameLabel.Alignment) = (44, 92, false, Align.MiddleLeft);
        _guildDescriptionLabel = Text("", "body", words).In("muted+30");
        var level = Row(words, 14);
        _guildLevel = Text("", "body", level).In("gold");
        _guildXpProgressBar = Progress(level, "bar.fill.gold", 32);
        _guildXp = Text("", "caption.center", _guildXpProgressBar, Align.MiddleCenter, 0, 0, 400, 34, Align.MiddleCenter).In("text").Rim().SceneObject.Add<Localize>();
        // The negative insets let the frame stand out by 6 on each side of the bar.
        _maxLevel = Shape.New<Image>("MaxLevel", "frame.highlight", _guildXpProgressBar).Stretch(-6, -6, -6, -6);
        _maxLevel.RaycastTarget = false;
        level.Tap(ViewCommandExecutor.ShowGuildLevelInspectPopup);
        _guildLevelContainer = level.SceneObject;
        var ranks = Row(words, 28);
        _totalPlayerPower = Rank("power", "gold", "UI/GuildsScreen_Details_Power");
        _guildWarPosition = Rank("flag", "own+35", "UI/GuildsScreen_Details_War");
        _guildBossSeasonPosition = Rank("devil", "epic+30", "UI/GuildsScreen_Details_Boss");

        var facts = Row(head, 12);
        facts.ChildAlignment = Align.MiddleCenter;
        var flag = Shape.New<RectTransform>("Flag", "", facts).Size(FlagWidth, FlagWidth * 2 / 3);
        _flagElement = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<SelectableFlagElement>(FlagWidth, FlagWidth * 2 / 3), flag);
        _flagElement.Stretch();
        _guildTagLabel = Fact("link", "muted+30");
        // The tag is read at the time of the tap, so it is that of the guild then on show.
        _guildTagLabel.Transform.Parent!.Get<HorizontalLayout>()!.Tap(() => Copy(_displayableGuild.Tag, _guildTagLabel));
        _guildTagLabel.Transform.Parent!.NameAtRest("UI/PlayerReferral_Popup_Share");
        _guildMemberAmountLabel = Fact("people", "text");
        _guildMemberAmountLabel.Transform.Parent!.NameAtRest("UI/GuildsScreen_Details_Title");
        _guildJoinCriteriaLabel = Fact("open", "green");
        _guildMinPowerLevelLabel = Fact("power", "gold");
        _guildMinPowerLevelLabel.Transform.Parent!.NameAtRest("UI/Sign_LeastPowerLevel");

        TextLabel Rank(string sign, string color, string name)
        {
            var rank = Row(ranks, 10);
            Sign(sign, color, rank, 46);
            var stack = Stack(rank, 0);
            var value = Text("", "heading", stack);
            Text(name, "caption", stack);
            return value;
        }

        // Returns the text and not the pill around it. Callers reach the pill through the text's
        // parent, to name it, to make it tappable or to hide it with its sign.
        TextLabel Fact(string sign, string color)
        {
            var fact = Row(facts, 8, "pill");
            fact.Padding = new(12, 16, 6, 6);
            Sign(sign, color, fact, 32);
            return Text("", "body", fact);
        }
    }

    /// <summary>
    /// Redraws everything but the rows. The guild and _meetsMinLevelCriteria are set first, because
    /// UpdateGuildControlButtons reads them through GuildId, IsFull and CanJoin.
    /// </summary>
    private void UpdateUi(DisplayableGuild guild)
    {
        _displayableGuild = guild;
        var (me, isSuspended) = (Guild.GetMyGuildMember(), Guild.IsGuildSuspended());
        _meetsMinLevelCriteria = _player.playerProgression.GetPowerLevel().GetValue() >= guild.MinLevelCriteria;
        _guildEmblemWidget.Show(guild.EmblemId, guildLevel: ShowsMyGuild ? null : guild.Level.GetValue());
        UpdateGuildControlButtons();
        ShowLevel(guild);
        ShowRank(_guildBossSeasonPosition, guild.GuildBossSeasonRank);
        ShowRank(_guildWarPosition, guild.LastGuildWarRank);
        // A negative sum stands for an unknown power and is shown as a question mark. Otherwise
        // the format expects thousands, so 250000 is passed on as 250.
        if (guild.TotalPlayerPower < 0) _totalPlayerPower.Say("?");
        else _totalPlayerPower.Say(() => KalnLocalization.Resources.Thousands_Format(guild.TotalPlayerPower / 1000, formatAsNumber: true));
        _editGuildButton.SceneObject.SetActive(ShowsMyGuild && me?.AllowedToEditGuild() == true && !isSuspended);
        // All the conditions have to hold. Without a membership the comparison of null with true
        // gives false, so the tabs stay hidden.
        var hasRequests = ShowsMyGuild && me?.AllowedToHandleGuildJoinRequests() == true && !isSuspended && _player.FeatureUnlocker.HasUnlockedGuildJoinRequests()
            && guild.GuildJoinType == GuildJoinType.REQUEST_TO_JOIN;
        // The requests tab has to be left before the tabs are hidden. A member who loses the
        // necessary role while looking at the requests would otherwise have no tab to go back
        // with.
        if (!hasRequests) SelectTab(MembersTabIndex, forceSelectTap: false);
        _uiTabs.SceneObject.SetActive(hasRequests);
        // Only a server can start a war outside the season.
        _cheatWar.SceneObject.SetActive(!ShowsMyGuild && _player.FeatureUnlocker.IsCheatModeEnabled() && Globals.Get()?.gameServices?.localBackend == null);
        _flagElement.Show(guild.CountryCode, isClickable: false, isSelected: false, null);
        _guildNameLabel.Text = PlayerText.Of(guild.Name);
        _guildDescriptionLabel.Text = PlayerText.Of(guild.Description);
        _guildTagLabel.Text = PlayerText.Of(guild.Tag);
        _guildTagLabel.Transform.Parent!.SceneObject.SetActive(!string.IsNullOrEmpty(guild.Tag));
        _guildJoinCriteriaLabel.Say(KalnLocalization.Ui.Guild_Join_Criteria, guild.GuildJoinType);
        _guildMinPowerLevelLabel.Text = Numbers.Write(guild.MinLevelCriteria);
        _guildMemberAmountLabel.Text = $"{guild.MembersAmount}/{guild.MaxMembersAmount}";
    }

    /// <param name="rank">The rank, counted from 0; negative for none, null when it is not known.</param>
    private static void ShowRank(TextLabel label, int? rank)
    {
        if (rank is null) label.Text = "-";
        else if (rank < 0) label.Say("UI/PvP_Screen_YourPosition_Unranked");
        else label.Text = Numbers.Write(rank.Value + 1);
    }

    private void ShowLevel(DisplayableGuild guild)
    {
        // The level row is shown only for the own guild and only if its experience is known;
        // without experience the rest is skipped, as nothing of it would be seen.
        _guildLevelContainer.SetActive(ShowsMyGuild && guild.Xp != null);
        if (guild.Xp is not { } xp) return;
        _guildLevel.Say(KalnLocalization.Guilds.GuildLevelInspectPopup.LevelTitle, guild.Level.GetValue());
        var (isHighest, next) = (Guild.IsMaxGuildLevel(guild.Level), Guild.GetGuildXpForNextLevel(guild.Level));
        // At the highest level the bar is set to 1 of 1 and is full. Below it the goal is at least
        // 1 to avoid an empty range: 300 points with 1200 needed give 300 of 1200.
        _guildXpProgressBar.Init(isHighest ? 1 : Math.Max(1, next), hideText: true);
        _guildXpProgressBar.ImmediatelySetValue(isHighest ? 1 : xp);
        _maxLevel.SceneObject.SetActive(isHighest);
        if (isHighest) KalnLocalization.Guilds.MaxLevelReached(_guildXp);
        else KalnLocalization.Ui.ProgressBar(_guildXp, xp, next, numberFormat: true);
    }

    // Members and requests

    private void BuildDetails(RectTransform body)
    {
        var details = Stack(body);
        _details = details.SceneObject;
        _uiTabs = UI_Tabs.Create(details, HandleOnTabChosen, "UI/GuildRequest_Tab_Members", "UI/GuildRequest_Tab_Requests");
        _uiTabs.Follow(RequestsTabIndex, _player.ImprovementCalculator.GetForPendingGuildJoinRequests);
        _emptyRequestsContainer = Text("UI/GuildRequest_NoRequests", "body.center", details).SceneObject;
        var list = Scroll(details);
        _members = new(this, list);
        _loading = LoadingViewManager.Create(list.GetInParents<ScrollRect>(true)!, LoadingSize);
        _loading.Init(GuiId, WidgetPool, null);
        var buttons = Row(details);
        _leaveButton = Act(KalnLocalization.Guilds.LeaveGuildPopup.ConfirmButtonTitle, "button", buttons, ViewCommandExecutor.ShowLeaveGuildPopup).Main();
        // _copyId is read inside the lambda only at the tap, when the assignment has long been
        // made.
        _copyId = Act("UI/GuildsScreen_Details_Id", "button", buttons, () => Copy(GuildId, _copyId)).Main();
        _cheatWar = Act("", "button.danger", buttons, () => GuildWarCheat.CheatStartGuildWar(Menus, GuildId, Menus.Cheat_AutoOptIn), "sword").Main();
        _editGuildButton = Act("UI/GuildsScreen_Details_Edit", "button.info", buttons, EditGuild, "edit").Main().Grow();
        _joinButton = Act("UI/GuildsScreen_DetailsPopup_JoinButton_Title", "button.green", buttons, HandleOnJoinGuildButtonPressed).Main().Grow().TellWhyNot(WhyNot);
        _joinButton.SceneObject.Add<GreenAsGold>();
        _joinCooldownButton = Act("", "button.off", buttons, () => FlyoutManager?.ShowGenericMessage(TellCooldown, _joinCooldownButton.SceneObject), "clock").Main().Grow()
            .TellWhyNot(() => TellCooldown);
        // The countdown writes into the first label of the button, which is looked up among
        // inactive objects too, as the button may be hidden.
        _joinCooldownTimer = Countdown.On(_joinCooldownButton.GetInChildren<TextLabel>(inactive: true)[0]);
    }

    private void HandleOnTabChosen(int tab)
    {
        if (tab == RequestsTabIndex) LoadRequests();
        else ShowMembersTab();
    }

    /// <summary>
    /// Uses the loaded state if there is one, so that coming back from the requests needs no new
    /// answer from the server.
    /// </summary>
    private void ShowMembersTab()
    {
        ClearView();
        if (_currentlyLoadedGuildState != null) UpdateUiWithFullGuildState(_currentlyLoadedGuildState);
        else LoadMembers();
    }

    private void LoadMembers()
    {
        if (!BeginToLoad(MembersTabIndex)) return;
        ViewCommandExecutor.ViewGuild(GuildId, (guild, guildId, error) =>
        {
            // Has to run before anything else, as it also removes the loading mark; with the mark
            // left in place this guild could not be loaded again.
            if (!EndLoading(MembersTabIndex, guildId)) return;
            // The player may have gone to the requests meanwhile. The guild's data are still taken
            // over then, because the head and the full state matter there too, but the loading
            // sign and the error text belong to the members tab only.
            var isShown = _uiTabs.CurrentTab == MembersTabIndex;
            if (isShown) _loading.SetLoadingState(false);
            if (guild != null && error == null) UpdateUiWithFullGuildState(guild);
            else if (isShown && _currentlyLoadedGuildState == null)
            {
                ClearView();
                _loading.ShowTextOnly(KalnLocalization.Guilds.GuildDetailsPopup.LoadingMembersErrorTerm);
            }
        });
    }

    private void LoadRequests()
    {
        ClearView();
        if (!BeginToLoad(RequestsTabIndex)) return;
        ViewCommandExecutor.GetJoinGuildRequests(GuildId, (users, guildId, error) =>
        {
            // EndLoading stands first so that the mark is removed even if another tab is open by
            // now.
            if (!EndLoading(RequestsTabIndex, guildId) || _uiTabs.CurrentTab != RequestsTabIndex) return;
            _loading.SetLoadingState(false);
            if (error != null || users == null) _loading.ShowTextOnly(KalnLocalization.Guilds.GuildDetailsPopup.LoadingMembersErrorTerm);
            else ShowGuildRequests(users);
        });
    }

    /// <returns>False when the data are being loaded already.</returns>
    private bool BeginToLoad(int tab)
    {
        // Switched on even if a request is already running, because the callers have just switched
        // it off through ClearView.
        _loading.SetLoadingState(true);
        // The id is compared, not just the presence of a mark, so a new guild can load while the
        // answer for the last one is still due. If guild A is loading and B is opened, the mark
        // becomes B, and the answer for A then fails in EndLoading.
        if (_currentlyLoadingGuildId[tab] == GuildId) return false;
        _currentlyLoadingGuildId[tab] = GuildId;
        return true;
    }

    /// <returns>False for the answer about another guild.</returns>
    private bool EndLoading(int tab, string? guildId)
    {
        // The popup may have been destroyed before the answer came, which the comparison of this
        // with null finds out.
        if (this == null || _currentlyLoadingGuildId[tab] != guildId) return false;
        _currentlyLoadingGuildId[tab] = null;
        // The mark is gone by now, so a popup hidden meanwhile can load again when it is next
        // opened. The guild on show is compared as well, since the mark of a tab that the new
        // guild has not used can still name the old one.
        return !IsHidden() && guildId == GuildId;
    }

    private void UpdateUiWithFullGuildState(GuildState state)
    {
        // Stored before UpdateUi, which may switch to the members tab: ShowMembersTab then finds
        // the state and comes back here instead of asking the server.
        _currentlyLoadedGuildState = state;
        DisplayableGuild guild = new(state);
        // The rank is only loaded when the popup opens, so that it is kept.
        if (guild.Id == _displayableGuild.Id) guild.GuildBossSeasonRank ??= _displayableGuild.GuildBossSeasonRank;
        UpdateUi(guild);
        if (_uiTabs.CurrentTab == MembersTabIndex) AddGuildMembersToContainer(state.Members);
    }

    /// <summary>
    /// Updates the rows in place instead of building the list anew. With rows for A and B and the
    /// members B and C, gone starts as A and B, B is taken out and drawn again, C gets a new row,
    /// and A, which is left over, loses its row.
    /// </summary>
    private void AddGuildMembersToContainer(List<GuildMember> members)
    {
        _loading.SetLoadingState(false);
        var gone = _memberElements.Keys.ToHashSet();
        // The highest role value comes first. The sort is stable, so members with the same role
        // keep the order they have in the guild.
        foreach (var member in members.OrderByDescending(member => member.role).ToList())
        {
            gone.Remove(member.UserId);
            if (!_memberElements.TryGetValue(member.UserId, out var element)) element = _memberElements[member.UserId] = _members.Add();
            ShowMember(element, member);
        }
        foreach (var memberId in gone) RemoveGuildMemberFromList(memberId);
    }

    /// <summary>
    /// The member can be edited only while the guild on show is also the one the player is in at
    /// this moment.
    /// </summary>
    private void ShowMember(GuildDetailsMemberElementWidget element, GuildMember member) =>
        element.Show(member, isEditable: ShowsMyGuild && GuildId == Guild.GetCurrentGuildId(), ShowProfile, ViewCommandExecutor.ShowGuildMemberEditPopup);

    private void ShowProfile(SocialUser user)
    {
        if (user.me) ViewCommandExecutor.ShowCurrentPlayerProfilePopup(null);
        else ViewCommandExecutor.ShowPlayerProfilePopup(user.userId, user.displayName ?? "", user.avatar);
    }

    /// <summary>Whether a tap is the second of two quick ones. The next request, or the button back, may have moved under the finger by then.</summary>
    private bool IsSecondTap()
    {
        // A tap at 10.0 blocks others until 10.4, and a blocked tap does not prolong this. The
        // call changes the state, so it has to be made just once for each tap.
        if (Clock.RealNow < _answersFrom) return true;
        _answersFrom = Clock.RealNow + SecondsBetweenAnswers;
        return false;
    }

    private void ShowGuildRequests(List<JoinGuildRequestUser> users)
    {
        ClearView();
        foreach (var request in users)
        {
            var element = _memberElements[request.user.userId] = _members.Add();
            // Accepting may be refused, and the row stays then; a rejection has no result to wait
            // for, so its row goes at once. As long as the guild's full state is not loaded, the
            // guild counts as having room.
            element.Show(request, ShowProfile, userId =>
            {
                if (IsSecondTap()) return;
                if (ViewCommandExecutor.AcceptJoinGuildRequestCommand(userId)) Remove(userId);
            }, userId =>
            {
                if (IsSecondTap()) return;
                ViewCommandExecutor.RejectJoinGuildRequest(userId);
                Remove(userId);
            }, _currentlyLoadedGuildState?.IsFull() == true);
        }
        _emptyRequestsContainer.SetActive(users.Count == 0);

        // Brings up the text for an empty list when the last request has been answered, without
        // loading the list again.
        void Remove(string userId)
        {
            RemoveGuildMemberFromList(userId);
            _emptyRequestsContainer.SetActive(_memberElements.Count == 0);
        }
    }

    /// <summary>
    /// Leaves the list with no rows, no loading sign and no text, so that each caller adds only
    /// what it wants to show.
    /// </summary>
    private void ClearView()
    {
        ReturnAllTrackedInstancesToPool();
        _loading.SetLoadingState(false);
        _emptyRequestsContainer.SetActive(false);
    }

    // Joining and leaving

    private void UpdateGuildControlButtons()
    {
        _leaveButton.SceneObject.SetActive(ShowsMyGuild && Guild.GetCurrentGuildId() != null);
        var cooldown = ShowsMyGuild ? null : Guild.GetJoinCooldown();
        _joinCooldownButton.SceneObject.SetActive(cooldown != null);
        // The countdown needs a moment and not a duration: with 2 hours left at 12:00 server time
        // it gets 14:00. Null means that there is nothing to count.
        _joinCooldownTimer.Show(
            cooldown is { } left ? _player.TimeSource.GetServerTimeUtcAsDateTime() + left : null, _player.TimeSource, (label, first, second) => label.SetRawText(TimeStringUtil.OneLineFormat(first, second)),
            UpdateGuildControlButtons);
        _joinButton.SceneObject.SetActive(!ShowsMyGuild && cooldown == null);
        // These values are for a guild that is open to join; only a guild joined on request has
        // its request state looked up.
        var (term, request) = ("UI/GuildsScreen_DetailsPopup_JoinButton_Title", GuildJoinRequestResult.CanRequestJoin);
        if (_displayableGuild.GuildJoinType == GuildJoinType.REQUEST_TO_JOIN && !ShowsMyGuild)
        {
            request = Guild.CanSendRequestToJoinGuild(GuildId);
            term = request switch
            {
                GuildJoinRequestResult.PendingRequest => "UI/GuildRequest_JoinButton_RequestPending", GuildJoinRequestResult.CooldownAfterRejection => "UI/GuildRequest_JoinButton_RequestRejected",
                _ => "UI/GuildRequest_JoinButton_Request",
            };
        }
        _joinButton.GetInChildren<TextLabel>(inactive: true)[0].Say(term);
        // Red means that a press cancels the pending request, green that it joins or asks to join,
        // and grey that it tells the reason why not.
        var style = request == GuildJoinRequestResult.PendingRequest ? "button.danger" : CanJoin(request) ? "button.green" : "button.off";
        _joinButton.Style(style).Main().Grow();
        _joinButton.GetInChildren<TextLabel>(inactive: true)[0].In("text");
    }

    /// <summary>
    /// WhyNot goes through the same conditions to find the reason. A condition added only here
    /// would be reported there as a full guild.
    /// </summary>
    private bool CanJoin(GuildJoinRequestResult request) =>
        request == GuildJoinRequestResult.CanRequestJoin && !IsFull && _meetsMinLevelCriteria && !Guild.IsInGuild() && _player.FeatureUnlocker.HasUnlockedGuilds() && Guild.GetJoinCooldown() == null;

    private bool IsOnRequest => _displayableGuild.GuildJoinType == GuildJoinType.REQUEST_TO_JOIN;
    private GuildJoinRequestResult GetRequest() => IsOnRequest ? Guild.CanSendRequestToJoinGuild(GuildId) : GuildJoinRequestResult.CanRequestJoin;

    private void Copy(string? text, Component from)
    {
        // A guild may have no tag, and GuildId is empty without an id; nothing is shared and no
        // message appears then.
        if (string.IsNullOrEmpty(text)) return;
        // The type is written with its namespace because the short name means the popup's own
        // property here.
        ViewCommandExecutor.Share(KalnClient.ViewCommandExecutor.ShareMode.Natively, text);
        FlyoutManager?.ShowGenericMessage("UI/Settings_Copied", from.SceneObject);
    }

    private void HandleOnJoinGuildButtonPressed()
    {
        // The same button cancels the player's request.
        if (IsSecondTap()) return;
        // The pending request has to be tested before WhyNot, which returns null for it too; the
        // press would otherwise send another request instead of cancelling.
        if (GetRequest() == GuildJoinRequestResult.PendingRequest) ViewCommandExecutor.CancelJoinGuildRequest(GuildId);
        else if (WhyNot() is { } reason) FlyoutManager?.ShowGenericMessage(reason, _joinButton.SceneObject);
        else if (IsOnRequest) ViewCommandExecutor.RequestToJoinGuild(GuildId);
        else ViewCommandExecutor.JoinGuild(GuildId);
    }

    /// <summary>
    /// Null means that the press may go ahead, either to join or to cancel a pending request.
    /// Otherwise the first reason that fits is returned as an action that writes it into a label,
    /// so times and levels are filled in when it is shown.
    /// </summary>
    private Action<Localize>? WhyNot()
    {
        var request = GetRequest();
        if (request == GuildJoinRequestResult.PendingRequest || CanJoin(request)) return null;
        if (request == GuildJoinRequestResult.CooldownAfterRejection)
            return label => KalnLocalization.Guilds.GuildRequest_JoinButton_RequestRejected_Flyout(label, Guild.GetTimeToWaitToRequestGuildJoinAgain(GuildId));
        if (request == GuildJoinRequestResult.MaxPendingRequestsReached) return Say("UI/GuildRequest_JoinButton_RequestRejected_TooManyRequests");
        var unlocker = _player.FeatureUnlocker;
        if (!unlocker.CanDownloadDLC()) return KalnLocalization.Flyouts.UnlockCampaignAfterLevel15;
        if (!unlocker.HasUnlockedGuilds()) return label => KalnLocalization.Guilds.GuildDetailsPopup.CantJoinPowerLevel(label, unlocker.PowerLevelNeededToUnlockGuilds.GetValue());
        if (!_meetsMinLevelCriteria) return Say("UI/GuildsScreen_DetailsPopup_JoinButton_NotMeetMinLevelCriteria_Message");
        if (Guild.IsInGuild()) return Say("UI/GuildsScreen_DetailsPopup_JoinButton_YouAreInAGuildMessage");
        // Of the conditions in CanJoin only the cooldown and the full guild are left here, so the
        // text about the full guild is the fallback.
        return Guild.GetJoinCooldown() != null ? TellCooldown : Say("UI/GuildsScreen_DetailsPopup_JoinButton_IsFull_Message");

        static Action<Localize> Say(string term) => label => label.Show(term);
    }

    /// <summary>
    /// The cooldown can run out between the drawing of the button and the tap; zero is told then.
    /// </summary>
    private void TellCooldown(Localize label) => KalnLocalization.Guilds.GuildDetailsPopup.JoinButton_Cooldown_Message(label, Guild.GetJoinCooldown() ?? TimeSpan.Zero);

    // Editing the guild

    internal void EditGuild()
    {
        // Without a loaded guild of the player there is nothing to fill the form with, and the
        // view stays as it is.
        if (Guild.GetCurrentGuildState() is not { } guild) return;
        if (_editGuildInstance == null)
            _editGuildInstance = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<EditGuildWidget>(), _editGuildContainer.Get<ScrollRect>()!.Content);
        _editGuildContainer.Get<ScrollRect>()!.ScrollToTop();
        // The form is filled at each opening, since the same instance is used again and the guild
        // or the number of name changes left may differ by now.
        _editGuildInstance.ShowToEdit(guild, Guild.GetNamesChangesLeft(), ViewCommandExecutor.EditGuild);
        ShowPanel(isEditing: true, isForward: true);
    }

    /// <summary>In a narrow window the head is hidden while the guild is edited, as the form needs its room and shows the same.</summary>
    protected override void Fit() => _layout.Head.SceneObject.SetActive(!_editGuildContainer.ActiveSelf || PageLayout.IsWide);

    /// <param name="isForward">The direction of the animation; null to change the view at once.</param>
    private void ShowPanel(bool isEditing, bool? isForward)
    {
        // Compared before the containers are switched, so that a call for the view already on show
        // is not animated.
        var isOther = _editGuildContainer.ActiveSelf != isEditing;
        _title.Say(isEditing ? "UI/GuildsScreen_Details_Edit" : "UI/GuildsScreen_Details_Title");
        _editGuildContainer.SetActive(isEditing);
        _details.SetActive(!isEditing);
        // Reads whether the edit container is active, so it has to come after the switching.
        Fit();
        if (isOther && isForward is { } forward) (isEditing ? _editGuildContainer : _details).Transform.Turn(forward);
    }
}

/// <summary>Lets developers start a war against a guild, or its preparation, without waiting for the season. The server has to allow it.</summary>
public static class GuildWarCheat
{
    private const int BattlefieldLevel = 3, LevelOfPreparation = 1, HoursOfWar = 36, HoursOfPreparation = 24;

    /// <param name="autoOptIn">Whether all members take part without being asked.</param>
    public static void CheatStartGuildWar(MenuSystems menus, string enemyGuildId, bool autoOptIn)
    {
        var (player, commands) = (menus.Player, menus.viewCommandExecutor);
        var (war, own) = (player.GuildWarPhaseProgression, player.guildProgression.GetCurrentGuildId());
        // The id is empty when the guild on show has none; the player is then offered the way to
        // the guild page. A missing guild of the player is tested before the two ids are compared,
        // so each case gets its own message.
        if (enemyGuildId == "") commands.ShowMessagePopup("Find another guild and start a war with it.", () => commands.ToGuildTab(true, GuildScreenTabType.Chat), showCancel: true);
        else if (own == null) Tell("You need to be in a guild to start a war with another guild.");
        else if (own == enemyGuildId) Tell("You cannot start a war with your own guild.");
        else switch (player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().Status)
        {
            case GuildWarsStatus.Preparation:
                Ask(commands, "A preparation phase is currently running. Do you want to end it and start a war?", player.GuildWarPreparationPhaseProgression.CheatFinishGuildWarPrepEvent, Start);
                break;
            case GuildWarsStatus.War: Ask(commands, "A war is already running. Do you want to cancel it and start a new war phase?", war.Cheat_EndGuildWarsEvent, Start); break;
            default: Start(); break;
        }

        void Tell(string text) => commands.ShowMessagePopup(text, () => { }, showCancel: false);

        void Start()
        {
            // Both ends come from one reading of the server's time, so the war lasts exactly 36
            // hours: from 08:00 to 20:00 on the next day.
            var now = player.TimeSource.GetServerTimeUtcAsDateTime();
            war.Cheat_StartGuildWarsEvent(own, enemyGuildId, now, now.AddHours(HoursOfWar), BattlefieldLevel, autoOptIn, error =>
            {
                if (error != null) Tell($"Error creating GuildWar-WarPhase:\n{error}");
            });
            // The popup is hidden and the battle tab opened without waiting for the answer; an
            // error is told later by the callback in a message.
            menus.guildDetails.Try(it => it.AnimateHide());
            commands.ToBattleTab(true);
        }
    }

    public static void CheatStartPreparation(MenuSystems menus)
    {
        var (player, commands) = (menus.Player, menus.viewCommandExecutor);
        var preparation = player.GuildWarPreparationPhaseProgression;
        // No enemy is needed here, so unlike for a war there is no test of guilds; only a running
        // phase has to be ended first.
        switch (player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().Status)
        {
            case GuildWarsStatus.Preparation:
                Ask(commands, "A preparation phase is already running. Do you want to end it and start a new one?", preparation.CheatFinishGuildWarPrepEvent, Start);
                break;
            case GuildWarsStatus.War:
                Ask(commands, "A war is currently running. Do you want to end it and start a prep phase?", player.GuildWarPhaseProgression.Cheat_EndGuildWarsEvent, Start);
                break;
            default: Start(); break;
        }

        void Start()
        {
            var now = player.TimeSource.GetServerTimeUtcAsDateTime();
            // An empty error counts as success here, just like null.
            preparation.CheatCreateGuildWarPrepEvent(now, now.AddHours(HoursOfPreparation), LevelOfPreparation, error =>
            {
                if (!string.IsNullOrEmpty(error)) commands.ShowMessagePopup($"Error creating GuildWar-PrepPhase:\n{error}", () => { }, showCancel: false);
            });
            commands.ToBattleTab(true);
        }
    }

    /// <summary>
    /// Ends the running phase and starts the new one in the same confirmation, in this order; if
    /// the player cancels, neither of them runs.
    /// </summary>
    private static void Ask(IViewCommandExecutor commands, string text, Action end, Action start) => commands.ShowMessagePopup(text, () =>
    {
        end();
        start();
    }, showCancel: true);
}
