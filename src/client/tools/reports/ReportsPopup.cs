/*
 * Takes a tester's report from the first screenshot to the kept folder. ShowBugReportWindow lets a
 * short-lived object capture the page and hands the picture to ReportsPopup.Show, which fills a
 * form that Build has laid out before. The tester can draw on the picture through a
 * TextureTouchPainter, and ReportBug passes the fields to ReportingTool, which answers in
 * OnReportSent. The popup owns the screenshot and the painter owns the painted copy; Forget
 * releases both.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created at the first access and reused afterwards, so the same form keeps its text between
    /// openings.
    /// </summary>
    public IMenu<ReportsPopup> reportsPopup => field ??= Create<ReportsPopup>();
}

public sealed partial class ViewCommandExecutor
{
    /// <summary>Opens the form for a report. The screenshot is taken first, as the form would cover the page.</summary>
    public void ShowBugReportWindow()
    {
        var popup = menus.reportsPopup.Get()!;
        // While the form is open another call does nothing, so the picture that is being drawn on
        // is not replaced.
        if (popup.IsHidden()) new SceneObject("Shutter").Add<InMemoryScreenCapture>().Take(popup.Show);
    }
}

/// <summary>Takes a screenshot and keeps it in memory.</summary>
public sealed class InMemoryScreenCapture : Behaviour
{
    /// <summary>The seconds until a menu that has just closed is no longer seen.</summary>
    private const float Wait = 0.4f;

    public void Take(Action<Texture> then) => Run(TakeScreenshot(then));

    private IEnumerator TakeScreenshot(Action<Texture> then)
    {
        // Lets frames pass until 0.4 seconds of real time are over. Only then is the picture taken
        // and handed to the callback, which has to destroy it later; the helper object removes
        // itself last.
        for (var since = Clock.RealNow; Clock.RealNow < since + Wait;) yield return null;
        then(Display.Capture());
        Destroy(SceneObject);
    }
}

/// <summary>The form for a tester's report. Developers read and write it in English.</summary>
public sealed class ReportsPopup : PanelPopup
{
    private const float PreviewHeight = 260, DescriptionHeight = 190;
    private const int UsualArea = 2;

    public static readonly IReadOnlyList<string> Severities = ["Minor", "Major", "Critical", "Blocker!"];
    private static readonly string[] _areas = ["Tech", "Server", "Client", "Battle", "UI/UX", "Localisation", "Config", "Tech-Art", "Sound"];

    private UI_Tabs _type = null!, _severity = null!;
    private InputField _title = null!, _description = null!, _reporter = null!;
    private Dropdown _area = null!;
    private Toggle _attachScreenshot = null!, _attachReplay = null!, _createTemplate = null!;
    private SceneObject _replayRow = null!;
    private Image _preview = null!;
    private TextureTouchPainter _painter = null!;
    private Texture? _screenshot;
    private string? _currentReplay;

    /// <summary>The form lies above tutorials, as they may be the subject of a report.</summary>
    protected override int Order => DebugSettingsCheatMenu.Above;
    protected override bool ClosesBesidePanel => false;

    /// <summary>The form is kept in memory, so that its text is not lost when the tester looks something up.</summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    protected override float Width => PageLayout.IsWide ? 1400 : 1000;

    public void Show(Texture screenshot)
    {
        // The former pictures are released before the fields are overwritten, as nothing else
        // would still refer to them.
        Forget();
        _screenshot = screenshot;
        _painter.Init(screenshot);
        // The preview shows the painter's copy and not the screenshot, so lines appear on the form
        // as they are drawn. Init has to come first, because it creates that copy.
        _preview.Sprite = new(_painter.PaintedTexture!, new(0, 0, screenshot.Width, screenshot.Height), default);
        SetReplay(ReplayViewHelper.GetCurrentReplay() is { } replay ? ReplaySerializer.SerializeReplay(replay, optimize: false) : null);
        _reporter.Text = ReportingTool.GetReporterDisplay();
        (_attachScreenshot.On, _createTemplate.On) = (true, false);
        _createTemplate.Transform.Parent!.SceneObject.SetActive(false);
        _type.SetActiveTab(0);
        // The width is set at each opening, as the page may have become wide or narrow since the
        // last one; the height stays.
        Body.SizeDelta = new(Width, Body.SizeDelta.Y);
        AnimateShow();
    }

    /// <summary>Sets the battle that is sent with the report, which may be an earlier one.</summary>
    public void SetReplay(string? replay)
    {
        _currentReplay = replay;
        _replayRow.SetActive(replay != null);
        // The switch follows the replay, so a hidden row does not leave it on.
        _attachReplay.On = replay != null;
    }

    protected override void Build()
    {
        Words("Report", "title.center", Body);
        // The callback accepts a missing _severity because that control is only created further
        // down. A severity is shown for bugs alone, which are tab 0.
        _type = UI_Tabs.Create(Body, type => _severity?.SceneObject.SetActive(type == 0), "Bug", "Improvement");
        _title = Write("What is it about?");
        _description = Write("What happened, and what did you expect?");
        _description.MultiLine = true;
        _description.GetOrAddComponent<LayoutElement>().PreferredHeight = DescriptionHeight;
        _severity = UI_Tabs.Create(Body, _ => { }, [.. Severities]);
        var facts = Row(Body);
        _area = Field<Dropdown>("Area", facts);
        // The options have the order of _areas, so ReportBug can use the dropdown's index for that
        // array. The usual area, 2, is "Client".
        _area.Options.AddRange(_areas);
        _area.SetSilently(UsualArea);
        _reporter = Field<InputField>("Your name", facts);
        _reporter.Ended.Add(ReportingTool.SaveReporterName);
        var attached = Row(Body, 24);
        _preview = Shape.New<Image>("Screenshot", "", attached).Size(PreviewHeight, PreviewHeight);
        _preview.KeepAspect = true;
        _preview.Tap(() => _painter.Show());
        var switches = Stack(attached, 12).Grow();
        Words("Tap the picture to draw on it.", "caption", switches);
        _attachScreenshot = Switch("Add the picture", switches, true, _ => { });
        _attachReplay = Switch("Add the battle", switches, true, _ => { });
        // Kept so that SetReplay can hide the whole row and not just the switch in it.
        _replayRow = _attachReplay.Transform.Parent!.SceneObject;
        _createTemplate = Switch("Add the player's state", switches, false, _ => { });
        Act("Keep the report", "button.primary", Body, ReportBug).Main();
        _painter = TextureTouchPainter.Create(this);
    }

    /// <summary>
    /// Stops at the first field that is empty or holds only spaces, and points at it. Nothing is
    /// filed until both the name and the title are there.
    /// </summary>
    private void ReportBug()
    {
        // The name is needed, as developers may have questions.
        foreach (var (field, wanted) in new[] { (_reporter, "Write your name"), (_title, "Write a descriptive title") })
        {
            if (field.Text.Trim() != "") continue;
            FlyoutManager?.ShowGenericMessage(label => label.SetRawText(wanted), field.SceneObject);
            return;
        }
        var isBug = _type.CurrentTab == 0;
        ReportingTool.SaveReporterName(_reporter.Text);
        // The severity tab keeps its position while it is hidden, so an improvement sends an empty
        // severity even if "Critical" was chosen before. The picture sent is the painted copy,
        // with the tester's lines on it.
        ReportingTool.File(new(isBug ? ReportType.Bug : ReportType.Improvement, _title.Text.Trim(), _description.Text.Trim(), isBug ? Severities[_severity.CurrentTab] : "", _areas[_area.Index], _reporter.Text.Trim())
        {
            DebugText = ReportingTool.CreateDebugString(), Screenshot = _attachScreenshot.On ? _painter.PaintedTexture : null, Replay = _attachReplay.On ? _currentReplay : null,
            PlayerState = _createTemplate.On ? Menus.Campaign?.Player.GetState() : null,
        }, OnReportSent);
    }

    /// <summary>Closes the form, or keeps it with all of its text after a failure.</summary>
    private void OnReportSent(string? error, string? folder)
    {
        if (error != null)
        {
            Menus.messagePopup.Get()!.Show($"The report could not be kept: {error}");
            return;
        }
        (_title.Text, _description.Text) = ("", "");
        _area.SetSilently(UsualArea);
        _severity.SetActiveTab(0);
        // The pictures are not released here but in OnFinishedHiding, as the preview is still seen
        // while the form moves away.
        AnimateHide();
        Menus.viewCommandExecutor.Share(KalnClient.ViewCommandExecutor.ShareMode.Both, folder!);
        Menus.messagePopup.Get()!.Show($"The report lies in this folder, and its path is on the clipboard:\n{folder}");
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        Forget();
    }

    /// <summary>
    /// Runs both after hiding and before the next picture, so it has to bear a second call: the
    /// screenshot is set to null once it is destroyed. The preview lets go of its sprite too, since
    /// that was made from the copy which the painter destroys.
    /// </summary>
    private void Forget()
    {
        _painter.Hide(temp: false);
        _preview.Sprite = null;
        if (_screenshot != null) Destroy(_screenshot);
        _screenshot = null;
    }

    private InputField Write(string about) => Shape.New<InputField>(about, "input", Body).Hint(about);

    private static TextLabel Words(string text, string style, EngineObject parent)
    {
        var label = Shape.New<TextLabel>("Words", style, parent);
        label.Text = text;
        return label;
    }
}
