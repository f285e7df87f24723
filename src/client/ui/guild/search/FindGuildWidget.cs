using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A list of guilds: suggestions that the player can join, or the results of a search for a name or tag.</summary>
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

    /// <summary>The chosen country; empty for any country, null while a name is searched.</summary>
    private string? _currentCountryCode;

    /// <summary>The searched name; null while suggestions are shown.</summary>
    private string? _currentSearchText;

    /// <summary>The number of the last request. Answers to earlier ones are ignored.</summary>
    private int _question;
    private float _askedAt;

    public IWidgetPool WidgetPool => _menus.WidgetPool;
    public GuiId GuiId { get; private set; }
    public ITooltipManager? TooltipManager => _menus.TooltipManager;

    /// <param name="parent">A layout in which the list takes the remaining height.</param>
    /// <param name="onBestFound">Called with the first suggestion, or null when there is none.</param>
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

    /// <param name="forceLoad">Whether the guilds are loaded again. Otherwise an existing list stays.</param>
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

    /// <summary>Searches for the name in all countries and at all levels. Without a name the suggestions are shown again.</summary>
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

    /// <param name="countryCode">The country; null for the chosen one.</param>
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

    /// <summary>After an error no answer comes, so that the time is checked. A coroutine would stop while a popup covers the page.</summary>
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
        // The best suggestion is shown larger above the list. For members the page's title tells what the list contains.
        var isInGuild = _menus.Player.guildProgression.IsInGuild();
        var others = isInGuild ? guilds : guilds.FindAll(guild => guild != best);
        foreach (var guild in others) _guilds.Add().Show(guild, _menus.viewCommandExecutor.ShowGuildDetailsPopup);
        // The results of a search may include guilds that the player can't join.
        _joinRecommendedGuildsText.SceneObject.SetActive(guilds.Count == 0 || others.Count > 0 && _currentSearchText == null && !isInGuild);
        if (guilds.Count > 0) _joinRecommendedGuildsText.Say("UI/Guilds_Search_JoinRecommended_Text");
        else if (_currentSearchText is { } text) _joinRecommendedGuildsText.Say(KalnLocalization.Guilds.SearchNoGuildWithTagFound, text);
        else _joinRecommendedGuildsText.Say("UI/Guilds_Search_CountryNotFound");
    }
}

/// <summary>A guild in a list. A tap opens its popup.</summary>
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

    /// <summary>Shows the condition for joining, or that the player has asked or was refused.</summary>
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
