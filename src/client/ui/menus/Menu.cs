using Engine;
using Engine.Views;

namespace KalnClient;

/// <inheritdoc/>
public sealed partial class Menu<T>(Action<T>? initCallback = null) : IMenu<T> where T : Component
{
    private T? menu;

    public bool IsInstantiated() => menu != null;

    public T? Get()
    {
        if (menu == null)
        {
            menu = EngineObject.Clone(Templates.Get<T>());
            initCallback?.Invoke(menu);
        }
        return menu;
    }

    public bool Try(Action<T> doIfInstantiated)
    {
        if (menu == null) return false;
        doIfInstantiated(menu);
        return true;
    }
}
