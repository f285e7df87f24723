using System.Reflection;

namespace Engine;

public sealed class SceneObject : EngineObject
{
    internal readonly World World;
    internal readonly List<Component> Components = [];

    /// <summary>The style of the theme that was last applied to the object.</summary>
    internal string Style = "";

    /// <summary>The scene of an object without a parent.</summary>
    internal Scene Home;

    // The object's first component of each of these kinds, kept because every frame asks for them on every object.
    internal Canvas? OwnCanvas { get; private set; }
    internal CanvasGroup? OwnGroup { get; private set; }
    internal RectMask? OwnMask { get; private set; }
    internal Graphic? OwnGraphic { get; private set; }
    internal LayoutGroup? OwnLayout { get; private set; }

    /// <summary>How many routines run on the object's components.</summary>
    internal int Routines;
    private bool _dying;

    /// <summary>Makes an object with components. One that belongs to the interface brings a <see cref="RectTransform"/>.</summary>
    public SceneObject(string name, params Type[] components) : this(World.Current, name, WantsRect(components))
    {
        Home = World.HomeOfNew;
        Home.Objects.Add(this);
        (ActiveInHierarchy, ActiveSince) = (!Home.Inert, World.Frame);
        foreach (var type in components)
            AddCore(type);
        if (ActiveInHierarchy)
        {
            Create();
            Enable();
        }
    }

    /// <summary>Makes an object that is in no scene yet and whose components are told nothing.</summary>
    internal SceneObject(World world, string name, bool rect)
    {
        World = world;
        Name = name;
        Home = null!;
        Transform = rect ? new RectTransform() : new Transform();
        Transform.Attach(this);
        Components.Add(Transform);
    }

    public string Name { get; set; }
    public string Tag { get; set; } = "";
    public int Layer { get; set; }
    public Transform Transform { get; private set; }
    public Scene? Scene => Transform.Root.SceneObject.Home is { Hidden: false } home ? home : null;

    /// <summary>Whether the object stays when another scene is loaded. Such objects belong to no scene; a child follows its topmost parent.</summary>
    public bool KeepAcrossScenes
    {
        get => Transform.Root.SceneObject.Home == World.Kept;
        set
        {
            var root = Transform.Root.SceneObject;
            if (root.Destroyed || root.Home.Inert || value == (root.Home == World.Kept))
                return;
            root.Home.Objects.Remove(root);
            root.Home = value ? World.Kept : World.ActiveScene;
            root.Home.Objects.Add(root);
        }
    }

    public bool ActiveSelf { get; private set; } = true;
    public bool ActiveInHierarchy { get; private set; }

    /// <summary>The frame in which the object last became active.</summary>
    internal int ActiveSince { get; private set; }

    public void SetActive(bool on)
    {
        if (Destroyed || ActiveSelf == on)
            return;
        ActiveSelf = on;
        RefreshActive();
    }

    public T Add<T>() where T : Component => (T)Add(typeof(T));

    public Component Add(Type type)
    {
        var component = AddCore(type);
        if (ActiveInHierarchy && component is Behaviour b)
        {
            b.TellCreated();
            b.RefreshLive();
        }
        return component;
    }

    public T? Get<T>() where T : class
    {
        for (int i = 0; i < Components.Count; i++)
            if (Components[i] is T found)
                return found;
        return null;
    }

    public T GetOrAddComponent<T>() where T : Component => Get<T>() ?? Add<T>();

    /// <summary>Finds a component on the object itself or the nearest one above it.</summary>
    public T? GetInParents<T>(bool inactive = false) where T : class
    {
        for (var t = Transform; t is not null; t = t.Parent)
            if ((inactive || t.SceneObject.Shown) && t.SceneObject.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Finds components on the object and everything below it, parents before children.</summary>
    public T[] GetInChildren<T>(bool inactive = false) where T : class
    {
        if (!inactive && !Shown)
            return [];
        var found = new List<T>();
        Collect(found, inactive);
        return [.. found];
    }

    /// <summary>Finds an object by name or path. Only active objects are found, as with <see cref="FindTagged"/>.</summary>
    public static SceneObject? Find(string nameOrPath)
    {
        bool fromRoot = nameOrPath.StartsWith('/');
        string[] path = nameOrPath.Split('/', StringSplitOptions.RemoveEmptyEntries);
        if (path.Length == 0)
            return null;
        return World.Current.First(o =>
        {
            Transform? t = o.Transform;
            for (int i = path.Length - 1; i >= 0; i--, t = t.Parent)
                if (t is null || t.SceneObject.Name != path[i])
                    return false;
            return !fromRoot || t is null;
        });
    }

    public static SceneObject[] FindTagged(string tag)
    {
        var found = new List<SceneObject>();
        World.Current.First(o =>
        {
            if (o.Tag == tag)
                found.Add(o);
            return false;
        });
        return [.. found];
    }

    public static T[] FindAll<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in World.Current.Standing())
            foreach (var root in scene.Objects)
                if (inactive || root.ActiveSelf)
                    root.Collect(found, inactive);
        return [.. found];
    }

    public override string ToString() => Name;

    /// <summary>Whether the object is active, or would be if it were not kept as a template.</summary>
    private bool Shown
    {
        get
        {
            if (ActiveInHierarchy)
                return true;
            if (Transform.Root.SceneObject.Home is not { Inert: true })
                return false;
            for (var t = Transform; t is not null; t = t.Parent)
                if (!t.SceneObject.ActiveSelf)
                    return false;
            return true;
        }
    }

    private void Collect<T>(List<T> found, bool inactive) where T : class
    {
        for (int i = 0; i < Components.Count; i++)
            if (Components[i] is T component)
                found.Add(component);
        var children = Transform.Children;
        for (int i = 0; i < children.Count; i++)
            if (inactive || children[i].SceneObject.ActiveSelf)
                children[i].SceneObject.Collect(found, inactive);
    }

    /// <summary>The first object for which the test holds, among this active one and its active descendants.</summary>
    internal SceneObject? First(Predicate<SceneObject> test)
    {
        if (!ActiveSelf)
            return null;
        if (test(this))
            return this;
        var children = Transform.Children;
        for (int i = 0; i < children.Count; i++)
            if (children[i].SceneObject.First(test) is { } found)
                return found;
        return null;
    }

    private static bool WantsRect(Type[] types)
    {
        foreach (var type in types)
            if (type == typeof(RectTransform) || ComponentType.Of(type).NeedsRect)
                return true;
        return false;
    }

    /// <summary>Adds a component without telling it so yet.</summary>
    internal Component AddCore(Type type)
    {
        if (!typeof(Component).IsAssignableFrom(type) || type.IsAbstract)
            throw new ArgumentException($"{type.Name} is no component class that can be added.");
        if (type == typeof(Transform))
            return Transform;
        if ((type == typeof(RectTransform) || ComponentType.Of(type).NeedsRect) && Transform is not RectTransform)
        {
            var old = Transform;
            Transform = new RectTransform();
            Transform.Attach(this);
            Components[0] = Transform;
            Transform.Replace(old);
        }
        if (type == typeof(RectTransform))
            return Transform;
        var component = (Component)Activator.CreateInstance(
            type, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DoNotWrapExceptions, null, null, null)!;
        component.Attach(this);
        Components.Add(component);
        Know(component);
        if (Destroyed)
            component.MarkDestroyed();
        return component;
    }

    internal void Remove(Component component)
    {
        Components.Remove(component);
        (OwnCanvas, OwnGroup, OwnMask, OwnGraphic, OwnLayout) = (null, null, null, null, null);
        foreach (var c in Components)
            Know(c);
    }

    private void Know(Component component)
    {
        switch (component)
        {
            case Graphic g: OwnGraphic ??= g; break;
            case LayoutGroup l: OwnLayout ??= l; break;
            case Canvas c: OwnCanvas ??= c; break;
            case CanvasGroup g: OwnGroup ??= g; break;
            case RectMask m: OwnMask ??= m; break;
        }
    }

    /// <summary>Updates whether the object is active, after its own flag, its parent or its scene has changed.</summary>
    internal void RefreshActive()
    {
        bool active = ActiveSelf && !_dying && (Transform.Parent is { } parent ? parent.SceneObject.ActiveInHierarchy : Home is { Inert: false });
        if (active == ActiveInHierarchy)
            return;
        var changed = World.Rent();
        Mark(active, changed);
        Layout.ChildrenChanged(Transform.Parent);
        if (active)
        {
            foreach (var o in changed)
                o.Create();
            foreach (var o in changed)
                o.Enable();
        }
        else
        {
            foreach (var o in changed)
                World.StopRoutines(o);
            foreach (var o in changed)
                for (int i = 0; i < o.Components.Count; i++)
                    (o.Components[i] as Behaviour)?.RefreshLive();
        }
        World.Return(changed);
    }

    /// <summary>Updates whether several objects are active. All of them are active before the components of the first are told.</summary>
    internal static void RefreshActive(SceneObject[] roots)
    {
        if (roots.Length == 0)
            return;
        if (roots[0].Home.Inert)
        {
            foreach (var o in roots)
                o.RefreshActive();
            return;
        }
        var world = roots[0].World;
        var changed = world.Rent();
        foreach (var o in roots)
            if (o.ActiveSelf && !o.ActiveInHierarchy)
                o.Mark(true, changed);
        foreach (var o in changed)
            o.Create();
        foreach (var o in changed)
            o.Enable();
        world.Return(changed);
    }

    private void Mark(bool active, List<SceneObject> changed)
    {
        ActiveInHierarchy = active;
        if (active)
            ActiveSince = World.Frame;
        changed.Add(this);
        var children = Transform.Children;
        for (int i = 0; i < children.Count; i++)
            if (children[i].SceneObject.ActiveSelf)
                children[i].SceneObject.Mark(active, changed);
    }

    private void Create()
    {
        for (int i = 0; i < Components.Count && ActiveInHierarchy; i++)
            (Components[i] as Behaviour)?.TellCreated();
    }

    private void Enable()
    {
        for (int i = 0; i < Components.Count && ActiveInHierarchy; i++)
            (Components[i] as Behaviour)?.RefreshLive();
    }

    private protected override void DestroyCore()
    {
        if (_dying)
            return;
        _dying = true;
        RefreshActive();
        var all = World.Rent();
        Transform.AddTree(all);
        foreach (var o in all)
            // A component that is told may move other objects out of this tree: those live on.
            for (int i = 0; i < o.Components.Count && o.Transform.IsIn(Transform); i++)
                (o.Components[i] as Behaviour)?.TellDestroyed();
        Transform.Leave();
        all.Clear();
        Transform.AddTree(all);
        foreach (var o in all)
        {
            o.Destroyed = true;
            foreach (var c in o.Components)
                c.MarkDestroyed();
        }
        World.Return(all);
    }
}
