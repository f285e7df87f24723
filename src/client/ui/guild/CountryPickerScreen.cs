/*
 * Shows a popup of flags by region and hands the confirmed country code to the caller's callback.
 * Build makes one flag list per region and keeps it in _regions with its countries; Show refills
 * those lists at each opening. A tap runs from the flag's button through FlagChoice.OnClicked to
 * Choose, which changes only the popup's own code until the OK button passes it on. The flag
 * element also works alone, with a plain click action instead of a FlagChoice.
 */
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created at first use and then reused, so Show has to reset whatever the last opening left
    /// behind.
    /// </summary>
    public IMenu<CountryPickerScreen> countryPicker => field ??= Create<CountryPickerScreen>();
}

public sealed partial class ViewCommandExecutor
{
    public void ShowCountryPickerScreen(string countryCode, Action<string> OnCountryChanged) => menus.countryPicker.Get()!.Show(countryCode, OnCountryChanged);
}

/// <summary>Lets the player choose a flag. Flags are grouped by continent, and the last tapped one is taken when the player confirms.</summary>
public sealed class CountryPickerScreen : PanelPopup
{
    private const float FlagWidth = 126, MostHeight = 1180, WideHeight = 560;

    /// <summary>
    /// Filled by Build in display order: the default country's list first, then one for each
    /// region.
    /// </summary>
    private readonly List<(LongList<SelectableFlagElement, FlagChoice> Flags, List<CountryEntry> Countries)> _regions = [];
    private string _currentCountryCode = "";
    private Action<string>? _onPick;
    private ScrollRect _scroll = null!;
    private TextLabel _name = null!;

    protected override string Title => "UI/CountryPicker_Title";

    public void Show(string? countryCode, Action<string>? onPick)
    {
        (_currentCountryCode, _onPick) = (countryCode ?? "", onPick);
        // The tick is worked out once from the code passed in, but the highlight is a function
        // that reads the field again. Opened on "de" and tapped on "fr", the tick stays on the
        // first flag and the highlight moves to the second.
        foreach (var (flags, countries) in _regions)
            flags.Show(countries.Select(country => new FlagChoice(country.id, country.IsCountryCode(countryCode ?? ""), () => country.IsCountryCode(_currentCountryCode), () => Choose(country))));
        _name.Say(MenuSetup.Current.GetCountry(_currentCountryCode).name);
        AnimateShow();
        Fit();
    }

    public void Close() => AnimateHide();

    protected override void Fit() => _scroll.FitHeight(PageLayout.IsWide ? WideHeight : MostHeight);

    protected override void Build()
    {
        _name = Text("", "heading.center", Body).In("gold");
        var list = Scroll(Body);
        _scroll = list.Transform.Parent!.Get<ScrollRect>()!;
        var setup = MenuSetup.Current.countrySetup;
        Add([setup.defaultCountry]);
        foreach (var region in setup.regions)
        {
            Text(text => KalnLocalization.Loca.RegionName(text, region.name), "heading", list);
            Add(region.countries);
        }
        Act(KalnLocalization.Ui.Button_OK, "button.primary", Body, () =>
        {
            // Without a callback the button does nothing and the popup stays open.
            if (_onPick == null) return;
            _onPick(_currentCountryCode);
            Close();
        }).Main();

        // With a width of 126 the flags are 84 high.
        void Add(List<CountryEntry> countries) => _regions.Add((new(this, Menus, list, FlagWidth, FlagWidth * 2 / 3, 14), countries));
    }

    private void Choose(CountryEntry country)
    {
        _currentCountryCode = country.GetCountryCode();
        _name.Say(country.name);
        // The flag tapped before must lose its highlight too, so the flags are asked again rather
        // than just the new one.
        foreach (var flag in _scroll.GetInChildren<SelectableFlagElement>()) flag.RefreshHighlight();
    }
}

/// <param name="IsSelected">Whether the flag was selected when the popup opened.</param>
internal sealed record FlagChoice(string CountryCode, bool IsSelected, Func<bool> IsHighlighted, Action OnClicked);

/// <summary>The flag of a country. When flags can be chosen, the present one has a tick and the last tapped one is highlighted.</summary>
public sealed class SelectableFlagElement : PoolableWidget, IWidgetWithData<FlagChoice>
{
    private Image _flag = null!, _light = null!;
    private Button _button = null!;
    private SceneObject _tick = null!;
    private Action? _onClicked;
    /// <summary>
    /// Set only when the flag is shown with a FlagChoice. RefreshHighlight needs it, so it must not
    /// be called on a flag shown through the public Show.
    /// </summary>
    private FlagChoice? _choice;

    void IWidgetWithData<FlagChoice>.Show(FlagChoice choice)
    {
        _choice = choice;
        Show(choice.CountryCode, isClickable: true, choice.IsSelected, choice.OnClicked);
        // Has to come last, because Show ends in SetSelected, which makes the highlight equal to
        // the tick.
        RefreshHighlight();
    }

    internal void RefreshHighlight() => SetHighlighted(_choice!.IsHighlighted());

    public void Show(string? countryCode, bool isClickable, bool isSelected, Action? onClicked)
    {
        var country = MenuSetup.Current.GetCountry(countryCode);
        _flag.Sprite = country.sprite;
        this.NameAtRest(country.name);
        if (_flag.Sprite == null) KalnViewLogger.Log("SelectableFlagElement.Show: not sprite for country", KalnCore.LogLevel.Error, KalnCore.StackDict.New("countryCode", countryCode));
        (_onClicked, _button.Interactable) = (onClicked, isClickable);
        SetSelected(isSelected);
    }

    public void SetSelected(bool selected)
    {
        _tick.SetActive(selected);
        SetHighlighted(selected);
    }

    public void SetHighlighted(bool highlighted) => _light.SceneObject.SetActive(highlighted);
    public void OnClicked() => _onClicked?.Invoke();

    protected override void Build()
    {
        _flag = Shape.New<Image>("Flag", "", this).Stretch();
        _flag.KeepAspect = true;
        _light = Shape.New<Image>("Light", "frame.highlight", this).Stretch();
        _tick = Tick(this, Align.LowerRight, 0, 0).SceneObject;
        // The button is wired once to OnClicked, which looks up the action at the tap, so a reused
        // flag needs no new wiring.
        _button = this.Tap(OnClicked).Get<Button>()!;
    }
}
