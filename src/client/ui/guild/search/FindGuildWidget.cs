using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Guilds that would take the player, or all whose name or tag somebody looks for.</summary>
public sealed class FindGuildWidget : Behaviour, IWidgetOwner, CancellableInputFieldDelegate
{
    private const float LoadingSize = 400, FlagWidth = 126, AnswerSeconds = 15;

    private MenuSystems _menus = null!;
    private TextLabel _joinRecommendedGuildsText = null!;
    private ScrollRect _scrollArea = null!;
    private LoadingViewManager _loading = null!;
    private CancellableInputField _searchField = null!;
    private SelectableFlagElement _loadedFlagElement = null!;
    private WidgetList<GuildElementWidget> _guilds = null!;
    private Action<DisplayableGuild?> _onBestFound = null!;
    private bool _guildsLoaded;

    /// <summary>Empty for any country, none while a name is searched.</summary>
    private string? _currentCountryCode;

    /// <summary>None while guilds are suggested.</summary>
    private string? _currentSearchText;

    /// <summary>Answers to earlier questions no longer count.</summary>
    private int _question;
    private float _askedAt;

    public IWidgetPool WidgetPool => _menus.WidgetPool;
    public GuiId GuiId { get; private set; }
    public ITooltipManager? TooltipManager => _menus.TooltipManager;

    /// <param name="parent">A stack in which the list takes the height that is left over.</param>
    /// <param name="onBestFound">Gets the first suggestion, or none.</param>
    public static FindGuildWidget Create(MenuSystems menus, GuiId guiId, EngineObject parent, Action<DisplayableGuild?> onBestFound)
    {
        var place = Stack(parent);
        var it = place.SceneObject.Add<FindGuildWidget>();
        (it._menus, it.GuiId, it._onBestFound) = (menus!, guiId, onBestFound);
        var search = Row(place, 12);
        it._searchField = Shape.New<CancellableInputField>("UI/Guilds_Search_Name", "input", search).Grow();
        it._searchField.Limit = 40;
        it._searchField.Placeholder.Say("UI/Guilds_Search_Name");
        it._searchField.SetDelegate(it);
        Act("", "button.info", search, it.OnSearchButtonPressed, "search").SceneObject.Name = "UI/Guilds_Search";
        var flag = Shape.New<RectTransform>("Country", "", search).Size(FlagWidth, FlagWidth * 2 / 3);
        it._loadedFlagElement = menus.WidgetPool.GetInstance(guiId, menus.WidgetPool.GetTemplate<SelectableFlagElement>(FlagWidth, FlagWidth * 2 / 3), flag);
        it._loadedFlagElement.Stretch();
        it._joinRecommendedGuildsText = Text("", "heading", place);
        var list = Scroll(place);
        it._scrollArea = list.GetInParents<ScrollRect>(true)!;
        it._guilds = new(it, list);
        it._loading = LoadingViewManager.Create(it._scrollArea, LoadingSize);
        it._loading.Init(guiId, menus.WidgetPool, it.LoadSuggestedGuilds);
        return it;
    }

    /// <param name="forceLoad">Otherwise a list that is there stays.</param>
    public void Show(bool forceLoad)
    {
        if (!forceLoad && _guildsLoaded)
        {
            foreach (var guild in this.GetInChildren<GuildElementWidget>()) guild.ShowJoinCriteria();
            return;
        }
        (_currentCountryCode, _currentSearchText) = ("", null);
        _searchField.SetSilently("");
        UpdateFlagButton(null);
        LoadSuggestedGuilds();
    }

    public void Deactivate()
    {
        _question++;
        if (_guildsLoaded) WidgetPool.ReturnAllTrackedInstances(this);
        _guildsLoaded = false;
    }

    /// <summary>Looks for a name in all countries and at all levels. Without one it is back at the suggestions.</summary>
    public void OnSearchButtonPressed()
    {
        var text = _searchField.Text.Trim();
        if (text == "") _searchField.SetSilently("");
        (_currentSearchText, _currentCountryCode) = (text == "" ? null : text, null);
        UpdateFlagButton(_menus.Player.guildProgression.GetDefaultCountryCode());
        LoadSuggestedGuilds();
    }

    public void HandleOnConfirmedInputFieldText(string text) => OnSearchButtonPressed();

    private void OnCountryChanged(string code)
    {
        (_currentCountryCode, _currentSearchText) = (code, null);
        UpdateFlagButton(null);
        _searchField.SetSilently("");
        LoadSuggestedGuilds();
    }

    /// <param name="countryCode">None for the one that is chosen.</param>
    private void UpdateFlagButton(string? countryCode) => _loadedFlagElement.Show(
        countryCode ?? _currentCountryCode, isClickable: true, isSelected: _currentCountryCode != null,
        () => _menus.viewCommandExecutor.ShowCountryPickerScreen(_currentCountryCode ?? "", OnCountryChanged));

    private void LoadSuggestedGuilds()
    {
        var question = ++_question;
        WidgetPool.ReturnAllTrackedInstances(this);
        _scrollArea.ScrollToTop();
        _joinRecommendedGuildsText.SceneObject.SetActive(false);
        _loading.SetLoadingState(true);
        var level = _currentSearchText == null ? _menus.Player.playerProgression.GetPowerLevel().GetValue() - 1 : (int?)null;
        _menus.viewCommandExecutor.ListGuilds(guilds =>
        {
            if (question == _question) HandleOnGuildsLoaded(guilds);
        }, _currentCountryCode, _currentSearchText, level);
        _askedAt = Clock.Now;
    }

    /// <summary>No answer comes when something fails. A popup may cover the page meanwhile, so the time is looked up whenever it is seen.</summary>
    protected override void OnFrame()
    {
        if (_loading.IsLoading && Clock.Now - _askedAt >= AnswerSeconds) _loading.SetLoadingState(false, "UI/Guilds_Search_Error", showRetryButton: true);
    }

    private void HandleOnGuildsLoaded(List<DisplayableGuild> guilds)
    {
        _guildsLoaded = true;
        _loading.SetLoadingState(false);
        if (_currentSearchText == null)
        {
            var level = _menus.Player.playerProgression.GetPowerLevel().GetValue();
            guilds.RemoveAll(guild => guild.IsMyGuild || guild.IsFull() || !guild.IsOpen() || guild.MinLevelCriteria > level
                || !string.IsNullOrEmpty(_currentCountryCode) && !string.Equals(guild.CountryCode, _currentCountryCode, StringComparison.OrdinalIgnoreCase));
        }
        var best = _currentSearchText == null ? guilds.FirstOrDefault() : null;
        _onBestFound(best);
        // The best one stands large above the others. To members the page's title tells what is listed.
        var isInGuild = _menus.Player.guildProgression.IsInGuild();
        var others = isInGuild ? guilds : guilds.FindAll(guild => guild != best);
        foreach (var guild in others) _guilds.Add().Show(guild, _menus.viewCommandExecutor.ShowGuildDetailsPopup);
        // What a search finds need not have room for the player.
        _joinRecommendedGuildsText.SceneObject.SetActive(guilds.Count == 0 || others.Count > 0 && _currentSearchText == null && !isInGuild);
        if (guilds.Count > 0) _joinRecommendedGuildsText.Say("UI/Guilds_Search_JoinRecommended_Text");
        else if (_currentSearchText is { } text) _joinRecommendedGuildsText.Say(KalnLocalization.Guilds.SearchNoGuildWithTagFound, text);
        else _joinRecommendedGuildsText.Say("UI/Guilds_Search_CountryNotFound");
    }
}

/// <summary>A guild of a list. A tap tells more about it.</summary>
public sealed class GuildElementWidget : PoolableWidget
{
    private const float EmblemSize = 96, FlagWidth = 72;

    private RectTransform _emblemContainer = null!, _flagContainer = null!;
    private TextLabel _guildName = null!, _joinCriteria = null!, _memberAmount = null!, _minPowerLevel = null!;
    private Action<string>? _onPressed;
    private DisplayableGuild _guild = null!;

    public void Show(DisplayableGuild guild, Action<string> onPressed)
    {
        (_onPressed, _guild) = (onPressed, guild);
        WidgetPool.ReturnAllTrackedInstances(this);
        WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), _emblemContainer).Show(guild.EmblemId, guildLevel: guild.Level.GetValue());
        var flag = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<SelectableFlagElement>(FlagWidth, FlagWidth * 2 / 3), _flagContainer);
        flag.Show(guild.CountryCode, isClickable: false, isSelected: false, null);
        _guildName.Text = PlayerText.Of(guild.Name);
        ShowJoinCriteria();
        _memberAmount.Text = $"{guild.MembersAmount}/{guild.MaxMembersAmount}";
        _memberAmount.In(guild.IsFull() ? "enemy+35" : "text");
        _minPowerLevel.Text = Numbers.Write(guild.MinLevelCriteria);
        this.Style(guild.IsFull() ? "line.off" : "line");
    }

    /// <summary>Also when the player has asked since, or was refused.</summary>
    public void ShowJoinCriteria() => _joinCriteria.Say(
        _guild.GuildJoinType == GuildJoinType.AUTO_ACCEPT ? "UI/Guilds_JoinCriteria_Open"
        : Player?.guildProgression.CanSendRequestToJoinGuild(_guild.Id ?? "") == GuildJoinRequestResult.PendingRequest ? "UI/GuildRequest_JoinCriteria_Asked" : "UI/GuildRequest_JoinCriteria_Request");

    public void HandleOnPressed() => _onPressed?.Invoke(_guild.Id ?? "");

    protected override void Build()
    {
        this.AsRow(16, "line");
        _emblemContainer = Shape.New<RectTransform>("Emblem", "", this).Size(EmblemSize, EmblemSize);
        var words = Stack(this, 4).Grow();
        _guildName = Text("", "heading", words);
        _joinCriteria = Text("", "caption", words);
        _flagContainer = Shape.New<RectTransform>("Flag", "", this).Size(FlagWidth, FlagWidth * 2 / 3);
        Sign("power", "gold", this, 34).NameAtRest("UI/Sign_LeastPowerLevel");
        _minPowerLevel = Text("", "number", this).NameAtRest("UI/Sign_LeastPowerLevel");
        Sign("people", "muted", this, 38).NameAtRest("UI/GuildsScreen_Details_Title");
        _memberAmount = Text("", "number", this).NameAtRest("UI/GuildsScreen_Details_Title");
        this.Tap(HandleOnPressed);
    }
}
