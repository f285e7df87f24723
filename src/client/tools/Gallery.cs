using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>One page of the gallery. Every derived class is a page without any further registration. The objects that it makes are destroyed when another page opens.</summary>
public abstract class GalleryPage
{
    /// <summary>The name by which the page is opened.</summary>
    public abstract string Name { get; }

    /// <summary>The place of the page in the gallery; pages with the same number are sorted by name.</summary>
    public virtual int Order => 100;

    /// <summary>Fills a sheet, counted from 0. A page with more content sets <see cref="GallerySheet.Count"/> to get further sheets.</summary>
    public abstract void Open(GallerySheet sheet);

    /// <summary>Creates menus without a player, for screens that are only looked at. Their tooltips work, and their buttons lead nowhere.</summary>
    protected static MenuSystems CreateMenus()
    {
        WidgetPool pool = new();
        var (tooltips, flyouts) = (TooltipManager.Create(null, pool), FlyoutManager.Create());
        tooltips.SceneObject.KeepAcrossScenes = flyouts.SceneObject.KeepAcrossScenes = false;
        return new()
        {
            WidgetPool = pool, TooltipManager = tooltips, FlyoutManager = flyouts, BackButtonManager = Answers.Create<IBackButtonManager>(),
            viewCommandExecutor = TestDouble.New<TestViewCommandExecutor>().Object,
        };
    }
}

/// <summary>A sheet of a page: the place between the gallery's title and its buttons. An upright screen is 1080 canvas units wide, others are wider.</summary>
public sealed class GallerySheet(int index, RectTransform body)
{
    public int Index => index;
    public int Count { get; set; } = 1;

    /// <summary>The text below the title.</summary>
    public string Caption { get; set; } = "";
    public RectTransform Body => body;

    /// <summary>The size of the whole screen in canvas units.</summary>
    public static Vector2 Screen => Display.Size / MathF.Min(Display.Size.X / 1080, Display.Size.Y / 1920);

    /// <summary>The size of the body in canvas units.</summary>
    public Vector2 Size => Screen - new Vector2(48, Gallery.Above + Gallery.Below);

    /// <summary>Whether the sheet has no title and no buttons, for content that fills the screen.</summary>
    public bool Bare { get; set; }

    /// <summary>The controls that change the content while the sheet is open.</summary>
    public IReadOnlyList<DebugElement> Controls { get; set; } = [];

    /// <summary>Fills the sheet again, after a control was changed.</summary>
    public Action Again { get; init; } = () => { };

    /// <summary>Adds a dark ground, for sheets without a scene.</summary>
    public void Ground()
    {
        var back = new SceneObject("Gallery ground", typeof(Canvas), typeof(Image));
        back.Get<Canvas>()!.SortingOrder = -100;
        (back.Get<Image>()!.Sprite, back.Get<Image>()!.Color) = (Sprite.White, Theme.Color("night"));
    }

    /// <summary>Adds a column from the top down, as wide as the sheet and as high as its content.</summary>
    public RectTransform Column(float spacing)
    {
        var column = Pieces.Stack(body, spacing).RectTransform;
        (column.AnchorMin, column.AnchorMax, column.Pivot, column.OffsetMin, column.OffsetMax) = (new(0, 1), Vector2.One, new(0.5f, 1), default, default);
        column.SceneObject.Add<FitContent>().Height = true;
        return column;
    }

    /// <summary>Returns the part of a list that belongs on this sheet.</summary>
    public IEnumerable<T> Take<T>(IReadOnlyList<T> all, int each)
    {
        Count = Math.Max(1, (all.Count + each - 1) / each);
        return all.Skip(index * each).Take(each);
    }
}

/// <summary>Shows everything that the game can show, page by page. The arrow keys turn the pages.</summary>
public sealed class Gallery : Behaviour
{
    public const float Above = 150, Below = 136;

    /// <summary>All pages in the order of the gallery.</summary>
    public static IReadOnlyList<GalleryPage> Pages { get; } = [.. AppDomain.CurrentDomain.GetAssemblies().Where(a => a.GetName().Name!.StartsWith("Kaln", StringComparison.Ordinal)).SelectMany(a => a.GetTypes())
        .Where(t => t.IsSubclassOf(typeof(GalleryPage)) && !t.IsAbstract).Select(t => (GalleryPage)Activator.CreateInstance(t)!).OrderBy(p => p.Order).ThenBy(p => p.Name, StringComparer.OrdinalIgnoreCase)];

    private int _page, _sheet, _sheets = 1;
    private int? _turnEvery;
    private Action? _leave;
    private Vector2 _size;
    private GalleryControls? _controls;

    /// <param name="turnEvery">The number of frames for which each sheet is shown; null to wait for the player.</param>
    /// <param name="leave">Leaves the gallery for the game; null if there is no game to return to.</param>
    /// <returns>The sheet that is shown: the last one if the page has fewer.</returns>
    public static int Show(string page, int sheet, int? turnEvery = null, Action? leave = null)
    {
        var gallery = new SceneObject("Gallery") { KeepAcrossScenes = true }.Add<Gallery>();
        (gallery._turnEvery, gallery._leave) = (turnEvery, leave);
        gallery.Open(Math.Max(0, Pages.TakeWhile(p => p.Name != page).Count() % Pages.Count), sheet);
        return gallery._sheet;
    }

    private void Open(int page, int sheet)
    {
        foreach (var root in Scenes.Active.Roots.ToArray()) EngineObject.DestroyNow(root);
        (RenderSettings.Mood, RenderSettings.Ambient, _size) = (Mood.Stage, Color.Rgb(0x56669C), Display.Size);
        _page = (page + Pages.Count) % Pages.Count;
        var shown = Pages[_page];
        var canvas = Pieces.Layer("Gallery canvas");
        var body = Shape.New<RectTransform>("Body", "", canvas).Stretch(24, Below, 24, Above);
        var place = new GallerySheet(sheet, body) { Again = () => Open(_page, _sheet) };
        shown.Open(place);
        if (sheet >= place.Count && sheet > 0)
        {
            Open(page, place.Count - 1);
            return;
        }
        (_sheet, _sheets) = (sheet, place.Count);
        if (_controls == null) _controls = GalleryControls.Create(SceneObject);
        // A page that fills the screen has no room for the list of pages, so the list is among its controls. Another button opens the page again, as a popup may have been closed on it.
        DebugButton anew = new("Show it anew", () => Open(_page, _sheet));
        _controls.Show($"{shown.Name} {sheet}", place.Bare ? [new DebugChoice("Page", Ways, () => _page, Go), Languages, anew, .. place.Controls] : [Languages, anew, .. place.Controls]);
        if (place.Bare)
        {
            Corners();
            return;
        }
        Title(canvas, shown, place);
        List(canvas);
        Buttons(canvas);
    }

    /// <summary>Adds the list of all pages.</summary>
    private void List(SceneObject canvas)
    {
        var list = Shape.New<Dropdown>("Pages", "", canvas).Place(Align.UpperRight, -240, -30);
        list.RectTransform.SizeDelta = new(300, 64);
        list.Options.AddRange(Ways);
        list.SetSilently(_page);
        list.Changed.Add(Go);
    }

    /// <summary>The languages, as words need a different space in each.</summary>
    private DebugChoice Languages
    {
        get
        {
            var all = KalnLocalization.Languages.GetSupportedLanguages();
            return new("Language", all.ConvertAll(it => it.LanguageNameInItsOwnLocalFormat ?? it.LanguageCode), () => Math.Max(0, all.FindIndex(it => it.LanguageCode == Terms.Language)),
                to => KalnLocalization.Languages.ChangeLanguage(all[to].LanguageCode, () => Open(_page, _sheet)));
        }
    }

    /// <summary>Returns a readable name, without the word at the end of test scenes' names.</summary>
    public static string BeautifiedSceneName(string name)
    {
        const string Ending = " test";
        var words = name.Replace('_', ' ');
        return words.EndsWith(Ending, StringComparison.OrdinalIgnoreCase) ? words[..^Ending.Length] : words;
    }

    /// <summary>The names of all pages, and the way back into the game.</summary>
    private List<string> Ways => [.. Pages.Select((it, index) => $"{index + 1} {BeautifiedSceneName(it.Name)}").Select((text, index) => index == _page ? $"<color=#00FF00>{text}</color>" : text),
        .. _leave is null ? [] : new[] { "<color=#FF0000>Exit Test Scene</color>" }];

    private void Go(int way)
    {
        if (way < Pages.Count) Open(way, 0);
        else UnloadSceneAndGoToMeta();
    }

    private void UnloadSceneAndGoToMeta()
    {
        foreach (var root in Scenes.Active.Roots.ToArray()) Destroy(root);
        Destroy(SceneObject);
        _leave!();
    }

    private static void Title(SceneObject canvas, GalleryPage shown, GallerySheet place)
    {
        var title = Shape.New<TextLabel>("Title", "title", canvas).Place(Align.UpperLeft, 28, -26);
        (title.Text, title.RectTransform.SizeDelta) = (shown.Name.ToUpperInvariant(), new(700, 70));
        var caption = Shape.New<TextLabel>("Caption", "caption", canvas).Place(Align.UpperLeft, 30, -94);
        (caption.Text, caption.RectTransform.SizeDelta) = (place.Caption, new(1000, 36));
        if (place.Count < 2) return;
        var count = Shape.New<TextLabel>("Count", "number", canvas).Place(Align.UpperRight, -28, -38);
        (count.Text, count.Alignment, count.RectTransform.SizeDelta) = ($"{place.Index + 1} <size=75%>/ {place.Count}</size>", Align.MiddleRight, new(200, 50));
    }

    private void Buttons(SceneObject canvas)
    {
        var row = Shape.New<HorizontalLayout>("Buttons", "", canvas);
        (row.RectTransform.AnchorMin, row.RectTransform.AnchorMax, row.RectTransform.Pivot) = (default, new(1, 0), new(0.5f, 0));
        (row.RectTransform.AnchoredPosition, row.RectTransform.SizeDelta, row.Spacing, row.ChildAlignment, row.ExpandWidth) = (new(0, 22), new(-48, 96), 16, Align.MiddleCenter, true);
        Add(Pages[(_page + Pages.Count - 1) % Pages.Count].Name, "button", () => Open(_page - 1, 0));
        if (_sheets > 1) Add("More", "button.info", () => Turn(1));
        Add(Pages[(_page + 1) % Pages.Count].Name, "button", () => Open(_page + 1, 0));

        void Add(string text, string style, Action act)
        {
            Shape.New<Button>(text, style, row).Text(text.ToUpperInvariant()).Clicked.Add(act);
        }
    }

    /// <summary>Adds only a small button at each side for pages that fill the screen. They lie above everything that the page shows.</summary>
    private void Corners()
    {
        var canvas = Pieces.Layer("Gallery corners", 20_000);
        foreach (var (sign, corner, by) in new[] { ("left", Align.MiddleLeft, -1), ("right", Align.MiddleRight, 1) })
        {
            var button = Pieces.At(Shape.New<Button>(sign, "button", canvas), corner, 0, 0, 52, 120);
            Pieces.Sign(sign, "muted", button, Align.MiddleCenter, 0, 0, 44);
            button.SceneObject.Add<CanvasGroup>().Alpha = 0.55f;
            button.Clicked.Add(() => Turn(by));
        }
    }

    private void Turn(int by)
    {
        if (_sheet + by >= _sheets) Open(_page + 1, 0);
        else if (_sheet + by < 0) Open(_page - 1, 0);
        else Open(_page, _sheet + by);
    }

    protected override void OnFrame()
    {
        if (Devices.KeyPressed(Key.Escape)) World.Current.Quit();
        else if (Devices.KeyPressed(Key.Right)) Turn(1);
        else if (Devices.KeyPressed(Key.Left)) Turn(-1);
        else if (Devices.KeyPressed(Key.Down)) Open(_page + 1, 0);
        else if (Devices.KeyPressed(Key.Up)) Open(_page - 1, 0);
        else if (Display.Size != _size) Open(_page, _sheet);
        // Pictures are taken at the end of a frame, so the page is turned one frame later.
        else if (_turnEvery is { } every && Clock.Frame > every && Clock.Frame % every == 1) Turn(1);
    }
}
