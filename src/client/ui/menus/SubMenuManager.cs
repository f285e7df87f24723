using Engine;

namespace KalnClient;

/// <summary>The views of a screen, of which one is visible. Each is made when it is first opened.</summary>
public sealed class SubMenuManager(Transform contentContainer)
{
    private readonly List<IExternalMenu<Screen>?> _menus = [];

    /// <summary>The open view; null when it has no menu of its own.</summary>
    public Screen? CurrentScreen { get; private set; }

    public void AddMenu(int index, IExternalMenu<Screen>? menu = null)
    {
        while (_menus.Count <= index) _menus.Add(null);
        _menus[index] = menu;
    }

    /// <param name="callShow">Whether the view is shown; otherwise the caller has to show it.</param>
    public Screen? LoadMenu(int index, bool callShow = true)
    {
        DisableMenusExcept(index);
        CurrentScreen = _menus.ElementAtOrDefault(index)?.Get(contentContainer);
        if (callShow && CurrentScreen is { } screen)
        {
            if (screen is IShowable it) it.Show();
            else screen.SceneObject.SetActive(true);
        }
        return CurrentScreen;
    }

    /// <inheritdoc cref="LoadMenu(int, bool)"/>
    public T? LoadMenu<T>(int index, bool callShow = true) where T : Screen => LoadMenu(index, callShow) as T;

    public void DisableMenusExcept(int exceptIndex)
    {
        for (var i = 0; i < _menus.Count; i++)
            if (i != exceptIndex && _menus[i] is { } menu && menu.IsInstantiated()) menu.GetOrCreate(canCreate: false)?.Hide();
    }

    public void Hide()
    {
        DisableMenusExcept(-1);
        CurrentScreen = null;
    }

    public bool IsHidden() => CurrentScreen == null;
}
