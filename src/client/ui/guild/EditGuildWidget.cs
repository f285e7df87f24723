/*
 * Collects a guild's settings and hands them to a callback as one GuildStateUpdate. ShowToCreate
 * and ShowToEdit pick the visible button, fill the form through the private Show and then decide
 * whether the name can be edited. Emblem and country come from separate pickers, which report back
 * to ShowEmblem and ShowCountry; the other values are read from their controls on confirming. The
 * form neither saves nor closes itself: that is left to the callback's owner, who can answer with
 * SetNameErrorMessage or KeepName.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A form for a guild's name, description and conditions for joining, to found a guild or to change it.</summary>
public sealed class EditGuildWidget : PoolableWidget
{
    private const int MinMinPowerLevel = 1, LongestName = 40;
    private const float EmblemSize = 230, FlagWidth = 126;

    private InputField _nameInput = null!, _descriptionInput = null!;
    private TextLabel _nameChangeInfoText = null!, _minPowerLevelText = null!, _countryName = null!;
    private GuildEmblemWidget _emblem = null!;
    private SelectableFlagElement _flag = null!;
    private Slider _minPowerLevel = null!;
    private UI_Tabs _guildJoinType = null!;
    private SceneObject _guildJoinContainer = null!;
    private CostButton _createButton = null!;
    private Button _confirmButton = null!;
    /// <summary>
    /// No control holds these two values, so they are kept here for HandleOnConfirmed. ShowEmblem
    /// and ShowCountry set them together with what is drawn.
    /// </summary>
    private string _currentCountryCode = "", _currentEmblemId = "";
    private Action<GuildStateUpdate>? _onGuildEdited;

    /// <param name="cost">The price in gold.</param>
    public void ShowToCreate(GuildState guildState, int cost, Action<GuildStateUpdate> callback)
    {
        _createButton.SceneObject.SetActive(true);
        _confirmButton.SceneObject.SetActive(false);
        // The check is passed as a function, so the gold is looked up when the check is called,
        // not when the form opens.
        _createButton.Show(Cost.Of(ResourceType.gold, cost, () => Player.resourceProgression.HasResourceAmount(ResourceType.gold, cost)));
        Show(guildState, callback);
        // Show leaves the name field's lock alone, so it is opened here in case an earlier
        // ShowToEdit or KeepName closed it.
        SetNameEditable(true);
    }

    public void ShowToEdit(GuildState guildState, int namesChangeLeft, Action<GuildStateUpdate> callback)
    {
        _createButton.SceneObject.SetActive(false);
        _confirmButton.SceneObject.SetActive(true);
        Show(guildState, callback);
        SetNameEditable(namesChangeLeft > 0);
        // Must follow Show, which writes the general hint into the same label. Any count above
        // zero gives the first message; zero or less gives the second and a locked name.
        if (namesChangeLeft > 0) KalnLocalization.Guilds.CreatePopup.NameLastTimeChange(InfoLabel);
        else KalnLocalization.Guilds.CreatePopup.NoMoreNameChangesLeftInfo(InfoLabel);
    }

    /// <summary>Tells why the name can't be used.</summary>
    public void SetNameErrorMessage(KalnLocalization.LocalizeCallback localizeCallback)
    {
        localizeCallback(InfoLabel);
        // The colour stays until the next Show sets it back to "muted".
        _nameChangeInfoText.In("enemy+35");
    }

    /// <summary>Sets the name back without changing the other fields, which can then be saved.</summary>
    public void KeepName(string name)
    {
        _nameInput.SetSilently(name);
        SetNameEditable(false);
        SetNameErrorMessage(KalnLocalization.Guilds.CreatePopup.NoMoreNameChangesLeftInfo);
    }

    protected override void Build()
    {
        this.AsStack(18);
        var top = Row(this, 24);
        var emblem = Shape.New<RectTransform>("Emblem", "", top).Size(EmblemSize, EmblemSize);
        Light("own/50", emblem, Align.MiddleCenter, 0, 0, 480, 480);
        _emblem = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), emblem);
        At(_emblem, Align.MiddleCenter, 0, 0, EmblemSize, EmblemSize);
        Sign("edit", "text", emblem, Align.LowerRight, 0, 0, 52);
        var words = Stack(top, 12).Grow();
        _nameInput = Field<InputField>("UI/GuildsScreen_Create_Name", words);
        _nameInput.Limit = LongestName;
        // Unlike names of players, those of guilds may have spaces.
        _nameInput.KeepToNames(UnicodeRangeSelection.Filter.StripNewLines);
        _nameChangeInfoText = Text("", "caption", words);
        // InfoLabel fetches this component from the label at each use, so it has to be added here.
        _nameChangeInfoText.SceneObject.Add<Localize>();
        var country = Row(words, 16, "slot");
        country.Padding = new(14, 18, 8, 8);
        // The slot is smaller than the flag's template: 126 * 0.7 gives 88.2 wide and 58.8 high.
        // The flag is then stretched to fill it.
        var flag = Shape.New<RectTransform>("Country", "", country).Size(FlagWidth * 0.7f, FlagWidth * 0.7f * 2 / 3);
        _flag = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<SelectableFlagElement>(FlagWidth, FlagWidth * 2 / 3), flag);
        _flag.Stretch();
        _countryName = Text("", "body", country).Grow();
        Sign("down", "muted", country, 40);
        // The row opens the picker as well as the flag itself, which gets the same action in
        // ShowCountry.
        country.Tap(PickCountry);

        _descriptionInput = Field<InputField>("UI/GuildsScreen_Create_Description", this);
        _descriptionInput.Limit = GuildProgression.MAX_DESCRIPTION_LENGTH;
        var join = Stack(this, 6);
        Text("UI/GuildsScreen_Create_WhoMayJoin", "caption", join);
        // The tab's index is cast to and from GuildJoinType, so the order of these labels must
        // match the values of that enum.
        _guildJoinType = UI_Tabs.Create(join, _ => { }, "UI/Guilds_JoinCriteria_Open", "UI/GuildRequest_JoinCriteria_Request");
        // The whole stack, so that hiding it hides the caption along with the tabs.
        _guildJoinContainer = join.SceneObject;
        var level = Row(this, 18);
        Text("UI/GuildsScreen_Create_MinPowerLevel", "body", level).Grow();
        _minPowerLevel = Shape.New<Slider>("UI/GuildsScreen_Create_MinPowerLevel", "slider", level).Grow();
        // The label is assigned only on the next line. That works because the handler reads the
        // field when the slider changes, so nothing may move the slider before then.
        _minPowerLevel.Changed.Add(value => _minPowerLevelText.Text = Numbers.Write((int)MathF.Round(value)));
        _minPowerLevelText = Text("", "heading", level).In("gold");
        _minPowerLevelText.SceneObject.Add<LayoutElement>().MinWidth = 70;
        _createButton = CostButton.Create("UI/GuildsScreen_Create_Found", "button.primary", this, HandleOnConfirmed);
        _createButton.SceneObject.Add<Irrevocable>();
        _confirmButton = Act("UI/GuildsScreen_Create_Save", "button.primary", this, HandleOnConfirmed).Main();
    }

    private Localize InfoLabel => _nameChangeInfoText.Get<Localize>()!;

    private void Show(GuildState guildState, Action<GuildStateUpdate> callback)
    {
        _onGuildEdited = callback;
        _nameInput.SetSilently(guildState.Name ?? "");
        _descriptionInput.SetSilently(guildState.Description ?? "");
        // A guild without an emblem starts with the default one, so confirming untouched sends
        // that id.
        ShowEmblem(guildState.EmblemId ?? Player.guildProgression.GetDefaultEmblemId());
        ShowCountry(guildState.CountryCode ?? "");
        KalnLocalization.Guilds.CreatePopup.NameDescriptionInfo(InfoLabel);
        _nameChangeInfoText.In("muted");
        (_minPowerLevel.Min, _minPowerLevel.Max, _minPowerLevel.Whole) = (MinMinPowerLevel, Math.Max(MinMinPowerLevel + 1, Player.playerProgression.GetMaxPowerLevel().GetValue()), true);
        // The range set above reaches at least 2, even if the highest power level is 1, so the
        // slider can always move. A saved criterion below the minimum is raised, for example from
        // 0 to 1.
        _minPowerLevel.Value = Math.Max(MinMinPowerLevel, guildState.MinLevelCriteria);
        // Written here as well, so the text is right even if setting the value raises no change.
        _minPowerLevelText.Text = Numbers.Write((int)_minPowerLevel.Value);
        _guildJoinContainer.SetActive(Player.FeatureUnlocker.HasUnlockedGuildJoinRequests());
        // Set even while the tabs are hidden, because confirming reads the current tab either way
        // and so sends back the guild's own join type.
        _guildJoinType.SetActiveTab((int)guildState.GuildJoinType);
    }

    private void SetNameEditable(bool canEdit) => (_nameInput.Interactable, _nameInput.ReadOnly) = (canEdit, !canEdit);

    private void ShowEmblem(string emblemId)
    {
        _currentEmblemId = emblemId;
        // ShowEmblem is its own callback: a confirmed choice comes back here, is stored and
        // redrawn, and the next tap opens the picker on it.
        _emblem.Show(emblemId, onPressed: current => ViewCommandExecutor.ShowEmblemPickerScreen(current, ShowEmblem), isTappable: true);
    }

    private void ShowCountry(string countryCode)
    {
        // The stored code is the one GetValidCountryCode returns, with null turned into an empty
        // string, while the flag and name are looked up by the code as given.
        _currentCountryCode = MenuSetup.Current.GetValidCountryCode(countryCode) ?? "";
        // The form's flag stands alone, so it has neither tick nor highlight.
        _flag.Show(countryCode, isClickable: true, isSelected: false, PickCountry);
        _countryName.Say(MenuSetup.Current.GetCountry(countryCode).name);
    }

    private void PickCountry() => ViewCommandExecutor.ShowCountryPickerScreen(_currentCountryCode, ShowCountry);

    /// <summary>
    /// Shared by both buttons. Text is passed on as typed, and the level is rounded to a whole
    /// number.
    /// </summary>
    private void HandleOnConfirmed() => _onGuildEdited?.Invoke(new()
    {
        Name = _nameInput.Text, Description = _descriptionInput.Text, EmblemId = _currentEmblemId, CountryCode = _currentCountryCode, MinLevelCriteria = (int)MathF.Round(_minPowerLevel.Value),
        GuildJoinType = (GuildJoinType)_guildJoinType.CurrentTab,
    });
}
