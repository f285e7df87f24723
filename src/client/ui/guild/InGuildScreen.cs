/*
 * Shows a guild to its members: its data in the head, and below it one open tab. Create builds all
 * parts once. After that KalnGuilds calls Show on opening and after changes, and ResetScreen
 * whenever the guild is not to be seen. Show fills the head and then lets UpdatePanel decide what
 * the chosen tab needs. Two remembered values steer this: _lastGuildId, the guild that the tabs
 * were last filled for, and _currentGuildLevel, the level that the bar displays.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The guild's page for its members: the guild's data, the cards of the boss and the war, and the tabs for chat, quests and shop.</summary>
public sealed class InGuildScreen : Behaviour
{
    private const float EmblemSize = 190, UprightHeight = 120, WideHeight = 200, TileWidth = 480, LoneTileWidth = 600, ButtonsWidth = 216;

    private MenuSystems _menus = null!;
    private GuiId _guiId;
    private SceneObject _head = null!, _body = null!;
    private Image _maxLevel = null!;
    private RectTransform _identity = null!, _emblemPlace = null!, _facts = null!, _buttons = null!;
    private GuildEmblemWidget _guildEmblemInstance = null!;
    private TextLabel _guildName = null!, _guildMembersAmount = null!, _guildLevel = null!;
    private Localize _guildXp = null!;
    private RectProgressBar _guildXpProgressBar = null!;
    /// <summary>
    /// Stays null when the navigation has no such screen, so that uses have to check it. The same
    /// holds for the button of the war.
    /// </summary>
    private GuildBossButton? _guildBossButton;
    private GuildWarsButton? _guildWarsButton;
    private UI_Tabs _tabs = null!;
    private GuildSuspendedScreen _guildSuspendedScreen = null!;
    /// <summary>
    /// Indexed by the number of GuildScreenTabType, like the places below. The type's values have
    /// to be 0 to 2 and in the order of the labels in Create, since a clicked position is cast to
    /// the type.
    /// </summary>
    private readonly IGuildScreenTab[] _tabInstances = new IGuildScreenTab[3];
    private readonly SceneObject[] _tabPlaces = new SceneObject[3];
    private GuildScreenTabType _tabType;
    private string? _lastGuildId;
    /// <summary>
    /// The level that the bar displays, which lags behind the guild's until an animation has ended.
    /// Null means that nothing was displayed for this guild yet, so that the next values are set
    /// without animation.
    /// </summary>
    private Level? _currentGuildLevel;
    private bool _wasSuspended;
    private int? _currentGuildLevelXpForNextLevel;

    private IGuildProgression Guild => _menus.Player.guildProgression;
    private IFeatureUnlocker Unlocker => _menus.Player.FeatureUnlocker;
    private GuildShopScreen Shop => GetTabInstance<GuildShopScreen>()!;
    private GuildChatScreen Chat => GetTabInstance<GuildChatScreen>()!;

    /// <param name="head">The place for the guild's data.</param>
    /// <param name="body">The place for everything else.</param>
    public static InGuildScreen Create(MenuSystems menus, GuiId guiId, RectTransform head, RectTransform body, Action onFindGuild)
    {
        var place = Stack(body);
        var it = place.SceneObject.Add<InGuildScreen>();
        (it._menus, it._guiId, it._body) = (menus, guiId, place.SceneObject);
        // The head has a parent of its own, while this component sits on the body. Its object is
        // kept so that SetVisible can switch both together.
        var top = Stack(head);
        it._head = top.SceneObject;
        it.BuildIdentity(top, onFindGuild);
        it.BuildWays(top);
        it._tabs = UI_Tabs.Create(place, it.HandleOnTabClicked, "UI/GuildsScreen_Tab_Chat", "UI/GuildsScreen_Tab_Quests", "UI/GuildsScreen_Tab_Shop");
        var improvements = menus.Player.ImprovementCalculator;
        it._tabs.Follow((int)GuildScreenTabType.Chat, improvements.GetForChat);
        it._tabs.Follow((int)GuildScreenTabType.Quests, improvements.GetForGuildQuestsTab);
        it._tabs.Follow((int)GuildScreenTabType.Shop, improvements.GetForGuildShopTab);
        it.Add(GuildScreenTabType.Chat, GuildChatScreen.Create(menus, guiId, place));
        it.Add(GuildScreenTabType.Quests, GuildQuestsScreen.Create(menus, guiId, place));
        it.Add(GuildScreenTabType.Shop, GuildShopScreen.Create(menus, guiId, place));
        it._guildSuspendedScreen = GuildSuspendedScreen.Create(menus, place);
        return it;
    }

    /// <param name="isUpdate">Whether the page was open already and is only updated after a change.</param>
    public void Show(bool isUpdate)
    {
        if (!Guild.IsInGuild() || Guild.GetCurrentGuildState() is not { } guild) return;
        SetVisible(true);
        ShowGuildInfo(guild, isUpdate);
        var isSuspended = _guildSuspendedScreen.TryShow();
        _tabs.SceneObject.SetActive(!isSuspended);
        if (_guildBossButton != null) _guildBossButton.Show(isVisible: !isSuspended);
        if (_guildWarsButton != null) _guildWarsButton.Show(isVisible: !isSuspended);
        if (isSuspended)
        {
            // A suspended guild has no chat or quests to read.
            foreach (var tab in _tabInstances) tab.Deactivate();
            _tabPlaces.SetActive(false);
        }
        else UpdatePanel(isUpdate && !_wasSuspended);
        // Kept for the next call: the tabs were deactivated during the suspension, so the first
        // Show after it counts as a fresh one and runs Activate instead of UpdateUi, even if
        // isUpdate is true.
        _wasSuspended = isSuspended;
        // Only on opening, so that a change that arrives while the page is open does not start the
        // sequence.
        if (!isUpdate) _menus.viewCommandExecutor.ShowGuildLevelUpSequenceScreenIfNecessary();
    }

    /// <summary>Hides the guild, which the player has left. For the next one the chat is opened first.</summary>
    public void ResetScreen()
    {
        SetVisible(false);
        // No tab was filled yet, so there is nothing to clear. Returning here also keeps _tabType:
        // if the page is opened at the shop while the guild still loads, Fill comes here first,
        // and the shop is still chosen when the guild arrives.
        if (_lastGuildId == null) return;
        // This also runs when a member goes to look at other guilds. As _lastGuildId becomes null,
        // coming back fills the chosen tab anew.
        foreach (var tab in _tabInstances) tab.ResetScreen();
        (_tabType, _lastGuildId, _currentGuildLevel) = (GuildScreenTabType.Chat, null, null);
    }

    public void Deactivate()
    {
        // Unlike ResetScreen this keeps _lastGuildId, so the next Show of the same guild only
        // activates the chosen tab. Tabs that are not open are called as well, so Deactivate has
        // to bear repeated calls.
        foreach (var tab in _tabInstances) tab.Deactivate();
        if (_guildBossButton != null) _guildBossButton.Deactivate();
    }

    /// <summary>Chooses the tab; has to be called before the page is shown.</summary>
    public void SelectTab(GuildScreenTabType tabType) => _tabType = IsOpen(tabType) ? tabType : GuildScreenTabType.Chat;

    public void FocusOnOfferOrDisplayLocation(string? productId, string? displayLocation)
    {
        // While the shop is locked the request is dropped, and the tab chosen before stays open.
        if (!Guild.IsInGuild() || !IsOpen(GuildScreenTabType.Shop)) return;
        _tabs.SetActiveTab((int)GuildScreenTabType.Shop);
        Shop.ScrollShopToOffers(productId, displayLocation);
    }

    /// <summary>Scrolls the shop to the offers whose gifts go to all members.</summary>
    public void ScrollShopToOffersIfInstantiated()
    {
        if (_tabType == GuildScreenTabType.Shop) Shop.ScrollShopToOffers(null, ViewCommandExecutor.GuildOffers);
    }

    public void UpdateShopCommunityRewardsUI() => Shop.UpdateCommunityRewardsUI();
    public void OnQuestClaimed(QuestId questId) => GetTabInstance<GuildQuestsScreen>()?.OnQuestClaimed(questId);

    /// <returns>Null when there is no tab of this class.</returns>
    public T? GetTabInstance<T>() where T : class, IGuildScreenTab => _tabInstances.OfType<T>().FirstOrDefault();

    /// <inheritdoc cref="GuildChatScreen.ShowNewest"/>
    public void ShowNewestMessage() => Chat.ShowNewest();

    public bool IsChatInputFieldFocused() => _tabType == GuildScreenTabType.Chat && Chat.HasInputFocus();

    protected override void OnRectChanged()
    {
        // The size may be reported before BuildIdentity has made the parts, when there is nothing
        // to arrange yet.
        if (_identity != null) ArrangeIdentity();
    }

    // The guild's data

    private void BuildIdentity(VerticalLayout head, Action onFindGuild)
    {
        _identity = Shape.New<RectTransform>("Identity", "", head);
        _emblemPlace = Shape.New<RectTransform>("Emblem", "", _identity);
        Light("own/60", _emblemPlace, Align.MiddleCenter, 0, 0, 420, 420);
        _guildEmblemInstance = _menus.WidgetPool.GetInstance(_guiId, _menus.WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), _emblemPlace);
        At(_guildEmblemInstance, Align.MiddleCenter, 0, 0, EmblemSize, EmblemSize);
        _guildName = Text("", "display", _identity).Rim(4);
        (_guildName.MinSize, _guildName.MaxSize, _guildName.Wrap, _guildName.Alignment) = (40, 92, false, Align.MiddleLeft);
        var facts = Row(_identity, 16);
        _facts = facts.RectTransform;
        _guildLevel = Text("", "body", facts).In("gold");
        _guildXpProgressBar = Progress(facts, "bar.fill.gold", 30);
        _maxLevel = Shape.New<Image>("MaxLevel", "frame.highlight", _guildXpProgressBar).Stretch(-6, -6, -6, -6);
        // The frame lies over the bar and must not take its taps, which open the popup about the
        // level.
        _maxLevel.RaycastTarget = false;
        _guildXp = Text("", "caption.center", _guildXpProgressBar, Align.MiddleCenter, 0, 0, 400, 34, Align.MiddleCenter).In("text").Rim().SceneObject.Add<Localize>();
        _guildXpProgressBar.Tap(_menus.viewCommandExecutor.ShowGuildLevelInspectPopup).NameAtRest("UI/GuildLevelInspectPopup_Title", "UI/GuildLevelUpSequence_Tooltip");
        Sign("people", "muted+20", facts, 40).NameAtRest("UI/GuildsScreen_Details_Title");
        _guildMembersAmount = Text("", "number", facts).NameAtRest("UI/GuildsScreen_Details_Title");
        var buttons = Row(_identity, 12);
        _buttons = buttons.RectTransform;
        Act("", "button.icon", buttons, onFindGuild, "search").NameAtRest("UI/GuildBoss_FindGuild").SceneObject.Name = "UI/GuildsScreen_FindGuild";
        var members = Act("", "button.icon", buttons, OnGuildDetailsClicked, "list").NameAtRest("UI/GuildsScreen_Details_Title");
        members.SceneObject.Name = "UI/GuildsScreen_Details";
        ImprovementWidget.SetUp(members, _menus.Player.ImprovementCalculator.GetForPendingGuildJoinRequests);
        ArrangeIdentity();
    }

    /// <summary>In a narrow window the emblem is as high as the counters beside it.</summary>
    private void ArrangeIdentity()
    {
        var isWide = PageLayout.IsWide;
        var top = isWide ? 0f : PageLayout.Above - 28;
        _identity.Size(0, isWide ? WideHeight : UprightHeight).Get<LayoutElement>()!.FlexibleWidth = 1;
        At(_emblemPlace, Align.UpperLeft, 0, top, EmblemSize, EmblemSize);
        // The name starts 204 from the left and ends 228 before the right edge, which keeps it
        // clear of the emblem (190) and the buttons (216). In a wide window the facts begin at
        // 118, below the buttons' 92, and may run up to 12 before the edge; in a narrow one they
        // end before the buttons, too.
        Span(_guildName.RectTransform, EmblemSize + 14, top - (isWide ? 18 : 48), ButtonsWidth + 12, 92);
        Span(_facts, EmblemSize + 16, top - (isWide ? 118 : 142), isWide ? 12 : ButtonsWidth + 12, 46);
        At(_buttons, Align.UpperRight, 0, isWide ? 0 : -6, ButtonsWidth, 92);

        // Lets a rectangle take the width that the window leaves.
        static void Span(RectTransform it, float left, float top, float right, float height) =>
            (it.AnchorMin, it.AnchorMax, it.OffsetMin, it.OffsetMax) = (new(0, 1), Vector2.One, new(left, top - height), new(-right, top));
    }

    private void OnGuildDetailsClicked()
    {
        if (Guild.GetCurrentGuildState()?.Id is { } guildId) _menus.viewCommandExecutor.ShowGuildDetailsPopup(guildId);
    }

    private void ShowGuildInfo(GuildState guild, bool isUpdate)
    {
        _guildEmblemInstance.Show(guild.EmblemId);
        _guildName.Text = PlayerText.Of(guild.Name);
        _guildMembersAmount.Text = $"{guild.Members.Count}/{guild.MaxMembersAmount}";
        // The bar is only animated from a level that it already displays; on opening, or for
        // another guild, it jumps to its values.
        if (isUpdate && _currentGuildLevel is { } shown) UpdateGuildXpBar(shown, guild.Xp, guild.Level);
        else SetGuildXpBar(guild.Xp, guild.Level);
    }

    private void SetGuildXpBar(int xp, Level level)
    {
        (_currentGuildLevel, _currentGuildLevelXpForNextLevel) = (level, Guild.GetGuildXpForNextLevel(level));
        _guildLevel.Say(KalnLocalization.Guilds.GuildLevelInspectPopup.LevelTitle, level.GetValue());
        var isHighest = Guild.IsMaxGuildLevel(level);
        // A level that needs 0 points would give the bar an empty range, so the range is at least
        // 1. At the highest level the bar stands at 1 of 1 and is full whatever the points are.
        _guildXpProgressBar.Init(isHighest ? 1 : Math.Max(1, _currentGuildLevelXpForNextLevel.Value), hideText: true);
        _guildXpProgressBar.ImmediatelySetValue(isHighest ? 1 : xp);
        _maxLevel.SceneObject.SetActive(isHighest);
        if (isHighest) KalnLocalization.Guilds.MaxLevelReached(_guildXp);
        else ShowXp(xp);
    }

    /// <summary>Animates the bar. If several levels were gained, it fills only once and then jumps to the new level.</summary>
    private void UpdateGuildXpBar(Level shown, int xp, Level level)
    {
        // A bar at the highest level is full already and has no next level to run towards.
        if (Guild.IsMaxGuildLevel(shown))
        {
            SetGuildXpBar(xp, level);
            return;
        }
        var isSameLevel = shown.GetValue() == level.GetValue();
        // On the same level the bar runs to the new points. Otherwise it first runs to the end of
        // the displayed level: from level 4, which might need 500, to level 6 with 120 points it
        // fills to 500, is set to 0 at level 6, and the second call runs it to 120. That call
        // finds equal levels, so it goes no deeper. The last argument writes the passing number,
        // cut to whole points.
        _guildXpProgressBar.AnimateToValue(isSameLevel ? xp : _currentGuildLevelXpForNextLevel ?? 0, () =>
        {
            SetGuildXpBar(isSameLevel ? xp : 0, level);
            if (!isSameLevel) UpdateGuildXpBar(level, xp, level);
        }, (_, now) => ShowXp((int)now));
    }

    private void ShowXp(int xp) => KalnLocalization.Ui.ProgressBar(_guildXp, xp, _currentGuildLevelXpForNextLevel ?? 0, numberFormat: true);

    // The cards of the boss and the war

    private void BuildWays(VerticalLayout head)
    {
        var (hasBoss, hasWar) = (_menus.navigation.Has(ScreenType.GuildBoss), _menus.navigation.Has(ScreenType.GuildWars));
        // Without either screen no empty grid is left in the head. A single card gets 600 instead
        // of 480.
        if (!hasBoss && !hasWar) return;
        var ways = Grid(head, hasBoss && hasWar ? TileWidth : LoneTileWidth);
        if (hasBoss) _guildBossButton = GuildBossButton.Create(_menus, ways);
        if (hasWar) _guildWarsButton = GuildWarsButton.Create(_menus, _guiId, ways);
    }

    // The tabs

    private void Add<T>(GuildScreenTabType type, T tab) where T : Behaviour, IGuildScreenTab => (_tabInstances[(int)type], _tabPlaces[(int)type]) = (tab, tab.SceneObject);

    /// <summary>
    /// Quests and shop are unlocked separately. The chat has no condition, which makes it the
    /// fallback in SelectTab.
    /// </summary>
    private bool IsOpen(GuildScreenTabType type) => type switch
    {
        GuildScreenTabType.Quests => Unlocker.HasUnlockedGuildQuests(), GuildScreenTabType.Shop => Unlocker.HasUnlockedGuildLevelXpCreditsAndShop(), _ => true,
    };

    private void HandleOnTabClicked(int tab)
    {
        var type = (GuildScreenTabType)tab;
        if (type == _tabType) return;
        _tabType = type;
        UpdatePanel(isUpdate: false);
        _tabPlaces[tab].Transform.Turn(isForward: true);
    }

    private void UpdatePanel(bool isUpdate)
    {
        // Checks the choice again, so that a tab that is not unlocked gives way to the chat before
        // anything is shown.
        SelectTab(_tabType);
        foreach (var type in Enum.GetValues<GuildScreenTabType>())
            _tabs.SetLocked((int)type, !IsOpen(type), tab => _menus.FlyoutManager.ShowGenericMessage(KalnLocalization.Flyouts.ComingSoon, tab.SceneObject));
        for (var i = 0; i < _tabInstances.Length; i++)
        {
            var isChosen = i == (int)_tabType;
            if (!isChosen) _tabInstances[i].Deactivate();
            _tabPlaces[i].SetActive(isChosen);
        }
        _tabs.SetActiveTab((int)_tabType);
        var chosen = _tabInstances[(int)_tabType];
        // One of three ways is taken: Populate for a guild that the page has not filled yet,
        // UpdateUi after a change while the tab is open, and Activate when the tab or the page is
        // opened again. Quests and shop can get Activate without a Populate before it, if the
        // guild was first shown on another tab.
        if (Guild.GetCurrentGuildId() != _lastGuildId)
        {
            _lastGuildId = Guild.GetCurrentGuildId();
            // The chat receives messages from now on, even when another tab is open.
            if (_tabType != GuildScreenTabType.Chat) Chat.Populate();
            chosen.Populate();
        }
        else if (isUpdate) chosen.UpdateUi();
        else chosen.Activate();
    }

    private void SetVisible(bool isVisible)
    {
        _head.SetActive(isVisible);
        _body.SetActive(isVisible);
    }
}
