using Engine;

namespace KalnClient;

/// <summary>The views of one screen, of which only one is seen. Each is made when it is first wanted.</summary>
public sealed class SubMenuManager(Transform contentContainer)
{
    private readonly List<IExternalMenu<Screen>?> _menus = [];

    /// <summary>None where the chosen view has no menu of its own.</summary>
    public Screen? CurrentScreen { get; private set; }

    public void AddMenu(int index, IExternalMenu<Screen>? menu = null)
    {
        while (_menus.Count <= index) _menus.Add(null);
        _menus[index] = menu;
    }

    /// <param name="callShow">Otherwise whoever asks shows it.</param>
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
