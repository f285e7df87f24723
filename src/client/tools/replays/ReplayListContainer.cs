/*
 * Fills a scrolling column with one row per recording that ReplayFiles returns, from which a
 * recording can be chosen or reported. Show loads the files again and binds them to rows, while
 * UpdateSelected only recolours the rows as they stand. Rows are kept in _entries between calls,
 * so a later Show reuses them. A tap goes from the row through the delegates given to Init, which
 * has to run before the first Show because new rows receive those delegates when they are made.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lists the recordings on this device, the newest first.</summary>
public sealed class ReplayListContainer : Behaviour
{
    internal RectTransform ListContainer = null!;
    private readonly List<ReplayListEntryContainer> _entries = [];
    private Action<string> _setReplay = null!, _onReport = null!;
    private SceneObject _nothing = null!;

    public bool IsShown => SceneObject.ActiveSelf;

    /// <param name="onReport">Opens a report about a recording.</param>
    public void Init(Action<string> setReplay, Action<string> onReport) => (_setReplay, _onReport) = (setReplay, onReport);

    /// <param name="currentReplay">The recording that is marked in the list.</param>
    public void Show(string currentReplay)
    {
        SceneObject.SetActive(true);
        var files = ReplayFiles.LoadLastReplays();
        files.Reverse();
        // The number of rows only grows. With 3 rows and 5 files, two are added; with 5 rows and 3
        // files, the loop below switches the last two off.
        while (_entries.Count < files.Count)
        {
            _entries.Add(Shape.New<Button>("Replay", "row", ListContainer).SceneObject.Add<ReplayListEntryContainer>());
            _entries[^1].Init(_setReplay, _onReport);
        }
        for (var i = 0; i < _entries.Count; i++)
        {
            _entries[i].SceneObject.SetActive(i < files.Count);
            if (i < files.Count) _entries[i].Show(files[i], files[i].Holds(currentReplay));
        }
        _nothing.SetActive(files.Count == 0);
    }

    public void Hide() => SceneObject.SetActive(false);

    public void UpdateSelected(string selectedReplay)
    {
        // Rows that are switched off are compared too, with the file they showed last; Show binds
        // and colours them anew before they are seen again.
        foreach (var entry in _entries) entry.UpdateSelected(entry.ReplayFile.Holds(selectedReplay));
    }

    protected override void OnCreated()
    {
        var place = Shape.New<Image>("Place", "well", this).Stretch();
        ListContainer = Column(Shape.New<ScrollRect>("List", "", place).Stretch(16, 16, 16, 16), 10);
        _nothing = Text("No battle is kept on this device yet.", "body.center", place, Align.MiddleCenter, 0, 0, 900, 60, Align.MiddleCenter).SceneObject;
    }
}

public sealed class ReplayListEntryContainer : Behaviour
{
    private const float Height = 92;
    private static readonly Color _selectedColor = new(1, 0.92156863f, 0.015686275f);

    internal TextLabel Title = null!, Time = null!;
    private Action<string> _setReplay = null!, _onReport = null!;

    /// <summary>
    /// Read at the moment of a tap, so a reused row acts on the file that Show gave it last.
    /// </summary>
    public ReplayFile ReplayFile { get; private set; }

    public void Init(Action<string> setReplay, Action<string> onReport) => (_setReplay, _onReport) = (setReplay, onReport);

    public void Show(ReplayFile replayFile, bool isSelected)
    {
        ReplayFile = replayFile;
        (Title.Text, Time.Text) = (replayFile.Name, $"{replayFile.CreationTime:HH:mm:ss}");
        UpdateSelected(isSelected);
    }

    public void UpdateSelected(bool selected) => Title.Color = selected ? _selectedColor : Color.White;
    public void OnSelect() => _setReplay(ReplayFile.Content);
    public void OnReport() => _onReport(ReplayFile.Recording);

    protected override void OnCreated()
    {
        GetOrAddComponent<LayoutElement>().PreferredHeight = Height;
        Get<Button>()!.Clicked.Add(OnSelect);
        Title = Text("", "body", this, Align.MiddleLeft, 24, 0, 680, 60);
        // Ends 124 from the right edge: the report button takes 12 + 96 = 108, which leaves a gap
        // of 16.
        Time = Text("", "caption", this, Align.MiddleRight, -124, 0, 160, 60, Align.MiddleRight);
        var report = At(Shape.New<Button>("Report", "button", this), Align.MiddleRight, -12, 0, 96, 72);
        Sign("bug", "text", report, Align.MiddleCenter, 0, 2, 44);
        report.Clicked.Add(OnReport);
    }
}
