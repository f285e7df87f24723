using Engine;
using Engine.Views;
using KalnCore;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<DebugSettingsCheatMenu> debugSettingsMenu => field ??= Create<DebugSettingsCheatMenu>();
}

public sealed partial class ViewCommandExecutor
{
    /// <summary>Opens the developers' menu, but not over a report that is being written. An open menu stays as it is.</summary>
    public void ToDebugMenu()
    {
        if (menus.reportsPopup.IsScreenOpened() || menus.debugSettingsMenu.IsScreenOpened()) return;
        if (BuildSettings.IsDebugSettingsEnabled()) menus.debugSettingsMenu.Get()!.Show();
        else if (ActiveBuildSettings.Developers == DeveloperAccess.ByCode) menus.debugSettingsMenuLock.Get()!.InputPassword(code => DebugPasswordManager.TryApplyPassword(menus, code));
    }
}

/// <summary>Shows all tools of developers, by panels. A search finds them on all panels at once.</summary>
public sealed class DebugSettingsCheatMenu : PanelPopup
{
    /// <summary>The menu lies above battles, their popups, and tutorials.</summary>
    internal const int Above = KalnTutorialHud.Order + 8;
    private const float ListWidth = 400, Around = 380;

    private List<DebugPanel> _panels = null!;
    private SceneObject _back = null!;
    private InputField _search = null!;
    private TextLabel _title = null!;
    private ScrollRect _list = null!, _content = null!;
    private DebugElementsListWidget _names = null!, _elements = null!;
    private DebugPanel? _open;
    private bool _hasChanged;
    private Vector2 _size;

    /// <summary>Opens the menu by a key on all pages. Without one, a tap on the version in the settings opens it.</summary>
    internal static void ListenForKey(Globals globals)
    {
        globals.SceneObject.Add<DebugInfoManager>();
        globals.Get<CallbackGameObject>()!.OnUpdate += () =>
        {
            if (KeyboardInputUtil.GetKeyDown(Key.F12) && !KeyboardInputUtil.IsTyping && !Loader.IsLoading()) globals.menuSystems.viewCommandExecutor.ToDebugMenu();
            if (KeyboardInputUtil.GetKeyDown(Key.U) && KeyboardInputUtil.ControlActive() && !KeyboardInputUtil.IsTyping && globals.settings.IsCheatModeEnabled()) MarketingDebugOptionsMenu.OnToggleRenderUICamera();
        };
    }

    protected override int Order => Above;
    protected override float Width => PageLayout.IsWide ? 1640 : 1020;
    protected override bool ShouldPlaySoundOnClose => false;

    /// <summary>The menu is kept in memory, so that it opens with the last panel.</summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    /// <summary>The menu closes without an animation, as it would cover the page that was opened from it.</summary>
    public override void AnimateHide() => ImmediatelyHide();

    public void Show()
    {
        _hasChanged = true;
        QMLogger.LogDebug("Entering debug menu.");
        GetInParents<Canvas>(inactive: true)!.Root.IsOfTools = true;
        AnimateShow();
        _open?.HandleOnOpened();
    }

    /// <summary>Fills the menu again, after one of its values has changed.</summary>
    internal void ShowAnew() => _hasChanged = true;

    /// <summary>Offers a player whose page is shown, so that a developer can copy that player's state.</summary>
    public void SetLiveUserId(string userId)
    {
        foreach (var panel in _panels.OfType<DebugAccountPanel>()) panel.SetLiveUserId(userId);
        ShowAnew();
    }

    /// <summary>Opens the menu with this panel.</summary>
    public void Show<T>() where T : DebugPanel => Show(it => it is T);
    internal void Show(string panel) => Show(it => it.Name == panel);

    private void Show(Predicate<DebugPanel> isWanted)
    {
        _open = null;
        Show();
        Open(_panels.Find(isWanted));
    }

    /// <summary>Empties the search, or returns from a panel to the list if there is only room for one of them.</summary>
    public override void HandleOnBackButtonPressed()
    {
        if (_search.Text != "") _search.Text = "";
        else if (_open != null && !PageLayout.IsWide) Open(null);
        else base.HandleOnBackButtonPressed();
    }

    protected override void Build()
    {
        _panels = DebugPanel.CreateAll(Menus).FindAll(it => Menus.Campaign != null || !it.NeedsPlayer);
        var head = Row(Body);
        _back = Act("", "button.icon", head, HandleOnBackButtonPressed, "left").SceneObject;
        _title = Text("", "title", head).Grow();
        // The close button lies over this corner.
        Shape.New<RectTransform>("Corner", "", head).Size(70, 88);
        var search = Row(Body);
        Sign("search", "muted", search, 52);
        _search = Shape.New<InputField>("Search", "input", search).Hint("Search").Grow();
        _search.Changed.Add(_ => _hasChanged = true);
        var both = Row(Body, 24);
        both.ChildAlignment = Align.UpperLeft;
        (_list, _names) = Column(both);
        (_content, _elements) = Column(both);
        _content.Grow();
    }

    private (ScrollRect, DebugElementsListWidget) Column(EngineObject parent)
    {
        var scroll = Shape.New<ScrollRect>("Scroll", "", parent);
        return (scroll, DebugElementsListWidget.Create(Pieces.Column(scroll, 12), Menus, () => _hasChanged = true));
    }

    private void Open(DebugPanel? panel)
    {
        (_open, _hasChanged) = (panel, true);
        _search.SetSilently("");
        _content.NormalizedPosition = new(0, 1);
        panel?.HandleOnOpened();
    }

    protected override void OnFrame()
    {
        var size = Get<RectTransform>()!.Rect.Size;
        if (!_hasChanged && _size == size) return;
        (_hasChanged, _size) = (false, size);
        Fill();
    }

    private void Fill()
    {
        if (_open?.IsThere == false) _open = null;
        var (isWide, words) = (PageLayout.IsWide, _search.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        var there = _panels.FindAll(it => it.IsThere);
        if (isWide) _open ??= there[0];
        var hasContent = _open != null || words.Length > 0;
        _back.SetActive(hasContent && !isWide);
        _title.Text = words.Length > 0 ? "Found" : _open?.Name ?? "Developers";
        // The body gets its width now, or it would be in the wrong place for one frame.
        Body.SizeDelta = new(Width, Body.SizeDelta.Y);
        foreach (var scroll in (ScrollRect[])[_list, _content])
            scroll.GetOrAddComponent<LayoutElement>().PreferredHeight = _size.Y - Around;
        var element = _list.Get<LayoutElement>()!;
        (element.PreferredWidth, element.MinWidth, element.FlexibleWidth) = isWide ? (ListWidth, ListWidth, 0) : (0, 0, 1);
        _list.SceneObject.SetActive(isWide || !hasContent);
        _content.SceneObject.SetActive(hasContent);
        _names.Show(there.Select(panel => new DebugButton(panel.Name, () => Open(panel)) { IsChosen = panel == _open && words.Length == 0 }));
        if (hasContent) _elements.Show(words.Length > 0 ? there.SelectMany(panel => Find(panel, words)) : _open!.Elements);
    }

    /// <summary>Returns the elements of a panel that contain all of these words.</summary>
    private static IEnumerable<DebugElement> Find(DebugPanel panel, string[] words)
    {
        var found = panel.Elements.Where(it => it is not (DebugHeading or DebugText) && Array.TrueForAll(words, word => $"{panel.Name} {it.Text} {it.Note}".Contains(word, StringComparison.OrdinalIgnoreCase))).ToList();
        return found.Count == 0 ? [] : [new DebugHeading(panel.Name), .. found];
    }
}
