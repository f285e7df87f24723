using Engine.Views;

namespace Engine.Tests.Views;

public sealed class ViewTests : IDisposable
{
    private readonly World _world = new(new(1080, 1920));
    private readonly Canvas _canvas = new SceneObject("canvas", typeof(Canvas), typeof(Raycaster)).Get<Canvas>()!;

    static ViewTests()
    {
        Frames.For<Popup>(Frames.Popup);
        Frames.For<HeroesPage>(o => Frames.Page(o));
    }

    public void Dispose() => _world.Dispose();

    private T Show<T>() where T : Component
    {
        var shown = EngineObject.Clone(Templates.Get<T>(), _canvas.Transform);
        _world.Step();
        return shown;
    }

    private void Tap(Component on)
    {
        var corners = new Vector3[4];
        on.RectTransform.WorldCorners(corners);
        var at = (corners[0] + corners[2]) / 2 / Canvas.Unit;
        EventRouter.TapAt(new Vector2(at.X, at.Y) + new Vector2(540, 960));
    }

    [Fact]
    public void EveryViewWorksWithoutAViewClass()
    {
        var faults = from type in typeof(ViewTests).Assembly.GetTypes()
                     where typeof(Component).IsAssignableFrom(type) && !type.IsAbstract && ViewBuilder.MarkedFields(type).Length > 0
                     from fault in ViewFaults.Of(Templates.Get(type))
                     select $"{type.Name}: {fault}";
        Assert.Empty(faults);
    }

    [Fact]
    public void ACardPlacesItsElementsByName()
    {
        var row = Show<AchievementRow>();
        float X(Component c) => c.Transform.Position.X;
        Assert.True(X(row.RewardWidgetContainer) < X(row.Title) && X(row.Title) < X(row.ClaimButton));
        Assert.Equal("ClaimButton", row.ClaimButton.SceneObject.Name);
        Assert.Equal("Claim", row.ClaimButton.GetInChildren<TextLabel>()[0].Text);
        Assert.Same(row.RectTransform, row.VisibleArea);
        Assert.Same(row.OpenObjects[0].Transform, row.OpenHighScore.Transform.Parent);
        Assert.Same(row.LockedObjects[0].Transform, row.LockedTitle.Transform.Parent);
        Assert.Null(row.Extra);
        Assert.Equal(12, row.Height);
        Tap(row.ClaimButton);
        Assert.Equal((1, 0), (row.Claims, Templates.Get<AchievementRow>().Claims));
    }

    [Fact]
    public void APopupHasAFrameItsOwnDataAndHandlers()
    {
        var popup = Show<MissingOrePopup>();
        Assert.Equal([Ore.Gold, Ore.Gems], popup.Offers.Select(o => o.Ore));
        Assert.All(popup.Offers, o => Assert.Same(o.Container.Transform, o.Pictures[0].Transform.Parent));
        Assert.Equal(2, popup.GetInChildren<Image>(true).Count(i => i.SceneObject.Name.StartsWith("Picture", StringComparison.Ordinal)));
        Assert.NotEmpty(SceneObject.Find("Header")!.GetInChildren<TextLabel>());
        Tap(popup.Button);
        Tap(SceneObject.Find("CloseButton")!.Transform);
        // Shown forwards, hidden backwards, each told once.
        popup.Animation.Play();
        for (int i = 0; i < 20; i++)
            _world.Step();
        var state = popup.Animation.States[0];
        state.Speed = -1;
        popup.Animation.Play();
        for (int i = 0; i < 20; i++)
            _world.Step();
        Assert.Equal(["ok", "close", "hidden", "shown", "shown", "hidden"], popup.Heard);
    }

    [Fact]
    public void ChangesAndArgumentsReachTheirHandlers()
    {
        var popup = Show<SettingsPopup>();
        popup.MusicToggle.On = true;
        popup.VolumeSlider.Value = 0.5f;
        Tap(SceneObject.Find("Tab2")!.Transform);
        Assert.Equal(["music True", "volume 0.5", "tab 1"], popup.Heard);
        Assert.Null(SceneObject.Find("CheatButton"));
        var page = Show<HeroesPage>();
        page.OreButtons[2].Clicked.Send();
        Assert.Equal(["2 OreButton3"], page.Heard);
    }

    [Fact]
    public void TemplatesAreKeptUntilTheyAreDestroyedAndEachFieldHasItsOwn()
    {
        List<string> built = [];
        Templates.Built += c => built.Add(c.GetType().Name);
        var page = Templates.Get<HeroesPage>();
        Assert.Same(page, Templates.Get<HeroesPage>());
        Assert.NotSame(page.CardPrefab, page.SmallCardPrefab);
        Assert.Same(page.RowsContainer, page.RowsScrollRect.Content);
        Assert.Equal(["OreWidget", "AchievementRow", "HeroCard", "HeroCard", "HeroesPage"], built);
        EngineObject.Destroy(page.SceneObject);
        Assert.NotSame(page, Templates.Get<HeroesPage>());
        var nested = Templates.Get<Nested>();
        Assert.Same(nested, nested.ChildTemplate);
        var shown = Show<Nested>();
        shown.StartTimeline.Play();
        for (int i = 0; i < 40; i++)
            _world.Step();
        Assert.Equal((1, false), (shown.Starts, shown.StartTimeline.Playing));
    }

    [Fact]
    public void StylesTakeFromThoseBeforeTheirDots()
    {
        Assert.Equal(Theme.Color("FFC648"), Theme.Color("gold"));
        Assert.Equal(Color.White.WithAlpha(0.5f), Theme.Color("gold+100/50"));
        var button = Elements.Make(typeof(Button), "PlayButton", _canvas.Transform);
        var label = Elements.New<TextLabel>("Label", button.Transform);
        button.Style("button.danger");
        Assert.Equal((Theme.Sprite("button.danger"), 96f), (((Image)((Button)button).Target!).Sprite, button.Get<LayoutElement>()!.PreferredHeight));
        Assert.Equal((Theme.Size("heading"), Theme.Color("text")), (label.FontSize, label.Color));
        button.Style("button.primary");
        Assert.Equal(Theme.Color("goldText"), label.Color);
    }
}
