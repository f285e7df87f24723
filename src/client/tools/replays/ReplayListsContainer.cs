/*
 * Loads one player's recordings from the chosen environment, filters them by section and starts
 * the one that is tapped. HandleOnLoad asks ReplaysTool for the sections, ShowReplays keeps them
 * and fills the filter, and RefreshReplays builds the rows from what was kept. A tap on a row
 * leads to OnPlayReplay, which fetches the text, deserialises it and passes the battle to the
 * delegate from Init. Show has to come before a request, as it gives ReplaysTool the sender and
 * the key.
 */
using System.Globalization;
using Engine;
using Engine.Views;
using KalnBattle;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lists the recordings that the service has of a player's battles, the newest first.</summary>
public sealed class ReplayListsContainer : Behaviour
{
    private const string FilterAll = "All";
    /// <summary>
    /// Applied after filtering and sorting, so it keeps the newest recordings of the chosen filter.
    /// </summary>
    private const int MostShown = 21;
    private const float MostSeconds = 60;
    private const string NoAnswer = "Failed to get replay from server";
    /// <summary>
    /// The position matches the toggle's index and _activeIndex; the text is put into the service's
    /// address.
    /// </summary>
    private static readonly string[] _indexToEnvironment = ["live", "staging", "ci"];

    internal InputField Input = null!;
    internal List<Toggle> EnvironmentSelection = [];
    internal Dropdown FilterDropDown = null!;
    internal TextLabel StatusText = null!, EmptyText = null!;
    internal ScrollRect ListScrollRect = null!;
    private readonly List<ReplayListsEntryContainer> _entries = [];
    /// <summary>
    /// All sections of the last successful answer, unfiltered, so that another filter needs no new
    /// request.
    /// </summary>
    private List<ReplaySectionDto> _loadedReplaySections = [];
    private Action<Replay>? _startReplay;
    private string _selectedFilter = FilterAll;
    private int _activeIndex, _question;

    public void Init(Action<Replay> startReplay) => _startReplay = startReplay;

    public void Show()
    {
        SceneObject.SetActive(true);
        ReplaysTool.Init(Globals.Get()?.gameServices?.webSender, BuildSettings.Current.replayServiceKey);
        SelectEnvironment(0);
    }

    public void Hide() => SceneObject.SetActive(false);
    public void HandleOnPasteFromClipboard() => Input.Text = Devices.Clipboard;

    public void HandleOnEnvironmentChanged(int index)
    {
        // One environment is always chosen; a tap on it does not switch it off.
        for (var i = 0; i < EnvironmentSelection.Count; i++) EnvironmentSelection[i].SetSilently(i == index);
        SelectEnvironment(index);
    }

    public void SelectEnvironment(int index) => _activeIndex = index;

    public void HandleOnLoad()
    {
        if (string.IsNullOrEmpty(Input.Text)) return;
        // The old list is hidden during the wait. After an error it stays hidden, and only the
        // status is seen.
        ListScrollRect.SceneObject.SetActive(false);
        EmptyText.SceneObject.SetActive(false);
        Tell("Loading... (might take a minute)");
        SetFilters([]);
        // Each load takes its own number. If load 2 starts while load 1 is under way, the answer
        // to 1 finds 2 in the field and is dropped.
        var question = ++_question;
        // The routine repeats its request until the service reports complete lists or an error, so
        // the callback runs once, at the end.
        Run(ReplaysTool.LoadReplays(Input.Text, _indexToEnvironment[_activeIndex], (error, answer) =>
        {
            // The battles of another player have been asked for in the meantime.
            if (question != _question) return;
            if (error != null || answer == null)
            {
                Tell("There was an error loading replays");
                return;
            }
            Tell("");
            // An answer without data counts as an empty list and shows EmptyText, not the error.
            var sections = answer.data ?? [];
            ListScrollRect.SceneObject.SetActive(sections.Count > 0);
            EmptyText.SceneObject.SetActive(sections.Count == 0);
            ShowReplays(sections);
        }));
    }

    public void HandleOnFilterChanged() => SelectFilter(FilterDropDown.Index);

    public void SelectFilter(int index)
    {
        _selectedFilter = FilterDropDown.Options[index];
        RefreshReplays();
    }

    public void ShowReplays(List<ReplaySectionDto> sections)
    {
        // The order matters: RefreshReplays reads both the kept sections and the selected filter,
        // which SetFilters has just put back to "All".
        _loadedReplaySections = sections;
        SetFilters(sections.Select(section => section.name ?? ""));
        RefreshReplays();
    }

    public void OnPlayReplay(ReplayDataDto replay)
    {
        var (menus, isWaiting) = (Globals.Get().menuSystems, true);
        // A popup covers the list, as each further tap would start another battle.
        menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("UI/RovarUzaRudido_ConnectingToServer", MostSeconds, () => End(NoAnswer));
        // The popup has to be shown before this call: without a service, LoadReplay calls back at
        // once, and End must find a popup to hide.
        ReplaysTool.LoadReplay(replay.replayId!, _indexToEnvironment[_activeIndex], (error, text) =>
        {
            // The wait has already ended by timeout. An answer after 70 seconds, with a limit of
            // 60, must not start a battle that the user was told had failed.
            if (!isWaiting) return;
            if (error != null || text == "") End(NoAnswer);
            else if (ReplaySerializer.DeserializeReplay(text).Replay is not { } read || !ReplayScene.CanBegin(read)) End("Failed to deserialise replay");
            else
            {
                // Closes the popup without a message before the battle takes over.
                End(null);
                _startReplay?.Invoke(read);
            }
        });

        // Ends the wait for the timeout and for the answer alike. Null means success and shows no
        // message.
        void End(string? failure)
        {
            isWaiting = false;
            menus.viewCommandExecutor.HideLoadingPopup();
            if (failure != null) menus.messagePopup.Get()!.Show(failure);
        }
    }

    private void SetFilters(IEnumerable<string> categories)
    {
        // "All" is put first, so index 0 means no filtering, and _selectedFilter is set to match
        // the dropdown.
        FilterDropDown.Options.Clear();
        FilterDropDown.Options.AddRange([FilterAll, .. categories]);
        FilterDropDown.SetSilently(0);
        _selectedFilter = FilterAll;
    }

    private void RefreshReplays()
    {
        foreach (var entry in _entries) Destroy(entry.SceneObject);
        _entries.Clear();
        // Recordings without an id are left out, as OnPlayReplay needs one to ask for the text.
        // Times are compared in UTC: 12:00+02:00 counts as 10:00 and is listed below 11:00Z of the
        // same day. A date that can't be parsed becomes the smallest DateTime and so sorts last.
        var replays = _loadedReplaySections.Where(section => _selectedFilter == FilterAll || section.name == _selectedFilter)
            .SelectMany(section => (section.replays ?? []).Where(replay => !string.IsNullOrEmpty(replay.replayId)).Select(replay => new ReplayDataWithCategory(replay, section.name)))
            .OrderByDescending(it => DateTime.TryParse(it.replay.datetime, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal, out var time) ? time : default);
        foreach (var replay in replays.Take(MostShown))
        {
            _entries.Add(Shape.New<Button>("Replay", "row", ListScrollRect.Content).SceneObject.Add<ReplayListsEntryContainer>());
            _entries[^1].Init(replay, OnPlayReplay);
        }
        ListScrollRect.NormalizedPosition = new(0, 1);
    }

    private void Tell(string status)
    {
        StatusText.Text = status;
        // The status lies in the same place as the list and EmptyText, so an empty one is switched
        // off.
        StatusText.SceneObject.SetActive(status != "");
    }

    protected override void OnCreated()
    {
        Input = At(Shape.New<InputField>("Player's id", "", this).Hint("Player's id"), Align.UpperLeft, 0, 0, 670, 96);
        Action("PASTE", "button", Align.UpperRight, -186, 0, 170, HandleOnPasteFromClipboard);
        Action("LOAD", "button.primary", Align.UpperRight, 0, 0, 170, HandleOnLoad);
        foreach (var (environment, index) in _indexToEnvironment.Select((name, i) => (name, i)))
        {
            // Each environment takes 220 units. The third toggle starts at 2 * 220 = 440 and its
            // label at 524, which is 12 past the toggle's width of 72.
            var toggle = At(Shape.New<Toggle>(environment, "", this), Align.UpperLeft, index * 220, -118, 72, 72);
            // Matches _activeIndex, which starts at 0.
            toggle.SetSilently(index == 0);
            toggle.Changed.Add(_ => HandleOnEnvironmentChanged(index));
            EnvironmentSelection.Add(toggle);
            Text(environment, "body", this, Align.UpperLeft, index * 220 + 84, -129, 130, 50);
        }
        FilterDropDown = At(Shape.New<Dropdown>("Filter", "", this), Align.UpperRight, 0, -112, 340, 88);
        FilterDropDown.Changed.Add(_ => HandleOnFilterChanged());
        // The 220 at the top clear the controls: the filter, the lowest of them, ends at 112 + 88
        // = 200.
        var place = Shape.New<Image>("Place", "well", this).Stretch(0, 0, 0, 220);
        ListScrollRect = Shape.New<ScrollRect>("List", "", place).Stretch(16, 16, 16, 16);
        Column(ListScrollRect, 10);
        StatusText = Text("", "body.center", place, Align.MiddleCenter, 0, 0, 960, 60, Align.MiddleCenter);
        EmptyText = Text("The service keeps no battle of this player.", "body.center", place, Align.MiddleCenter, 0, 0, 960, 60, Align.MiddleCenter);
        EmptyText.SceneObject.SetActive(false);
        // SetFilters and Tell write to the dropdown and the status label, so they can only run
        // once both exist.
        SetFilters([]);
        Tell("Enter the id of a player.");

        void Action(string text, string style, Align corner, float x, float y, float width, Action onTap) =>
            At(Shape.New<Button>(text, style, this).Text(text), corner, x, y, width, 96).Clicked.Add(onTap);
    }
}

public sealed class ReplayListsEntryContainer : Behaviour
{
    private const float Height = 92;

    internal TextLabel GameModeText = null!, DateText = null!;
    private ReplayDataDto _replay = null!;
    private Action<ReplayDataDto>? _onPlay;

    /// <summary>
    /// Writes to labels that OnCreated makes, so the component has to be created first. The date
    /// appears exactly as the service sent it; only the sorting parses it.
    /// </summary>
    public void Init(ReplayDataWithCategory replayData, Action<ReplayDataDto> onPlay)
    {
        (_replay, _onPlay) = (replayData.replay, onPlay);
        (GameModeText.Text, DateText.Text) = (replayData.category ?? "", _replay.datetime ?? "");
    }

    public void OnPlay() => _onPlay?.Invoke(_replay);

    protected override void OnCreated()
    {
        GetOrAddComponent<LayoutElement>().PreferredHeight = Height;
        Get<Button>()!.Clicked.Add(OnPlay);
        GameModeText = Text("", "body", this, Align.MiddleLeft, 24, 0, 500, 60);
        DateText = Text("", "caption", this, Align.MiddleRight, -24, 0, 420, 60, Align.MiddleRight);
    }
}
