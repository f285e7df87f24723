using System.Runtime.CompilerServices;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Events that concern the whole application. Listeners are kept until they are removed, and are called in the order in which they were added. Games that run side by side in one process have separate events.
/// </summary>
public static class GlobalEvents
{
    private static readonly ConditionalWeakTable<World, Listeners> _ofWorlds = [];

    /// <summary>The listeners that were added before there was a world, or that need none. They are told of every change.</summary>
    private static readonly Listeners _withoutWorld = new();

    /// <summary>The listeners of the present world. A player who is loaded in the background belongs to it, too.</summary>
    private static Listeners Now => World.Nearest is { } world ? _ofWorlds.GetValue(world, _ => new()) : _withoutWorld;

    private sealed class Listeners
    {
        public readonly Dictionary<UserProgressionSaveType, Action> OncePerFrame = [], EveryTime = [];
        public Action? GameStateSynced, DebugRefreshStores;
        public Action<Button> ButtonClicked = null!;
        public Action<TutorialAction>? TutorialAction;
    }

    /// <summary>Called when a state from the server was applied.</summary>
    public static Action? onGameStateSynced { get => Now.GameStateSynced; set => Now.GameStateSynced = value; }

    /// <summary>Called when a developer wants to reload the shops.</summary>
    public static Action? onDebugRefreshStores { get => Now.DebugRefreshStores; set => Now.DebugRefreshStores = value; }

    /// <summary>Called when a button of a screen was tapped.</summary>
    public static Action<Button> onButtonClicked { get => Now.ButtonClicked; set => Now.ButtonClicked = value; }

    /// <summary>Called when the connection changes, with its new state. Each thread has its own listeners, because tests run side by side.</summary>
    [ThreadStatic] public static Action<bool>? onConnectivityChanged;

    /// <summary>Called when a step of a tutorial has carried out this action.</summary>
    public static Action<TutorialAction>? onTutorialAction { get => Now.TutorialAction; set => Now.TutorialAction = value; }

    /// <summary>Adds a listener for written states, which is called at most once a frame.</summary>
    public static void AddGameStateUpdatedPerFrameAction(UserProgressionSaveType saveType, Action action) => Add(Now.OncePerFrame, saveType, action);
    public static void RemoveGameStateUpdatedPerFrameAction(UserProgressionSaveType saveType, Action action) => Remove(Now.OncePerFrame, saveType, action);

    /// <summary>Adds a listener for each change, which is called before the state is written.</summary>
    public static void AddGameStateUpdatedEveryTimeAction(UserProgressionSaveType saveType, Action action) => Add(Now.EveryTime, saveType, action);
    public static void RemoveGameStateUpdatedEveryTimeAction(UserProgressionSaveType saveType, Action action) => Remove(Now.EveryTime, saveType, action);

    public static void GameStateUpdatedOncePerFrame(IReadOnlyCollection<UserProgressionSaveType> saveTypes) => Run(it => it.OncePerFrame, saveTypes);
    public static void GameStateUpdatedEveryTime(IReadOnlyCollection<UserProgressionSaveType> saveTypes) => Run(it => it.EveryTime, saveTypes);
    public static void GameStateSynced() => onGameStateSynced?.Invoke();
    public static void ButtonClicked(Button button) => onButtonClicked?.Invoke(button);
    public static void ConnectivityChanged(bool online) => onConnectivityChanged?.Invoke(online);

    private static void Add(Dictionary<UserProgressionSaveType, Action> listeners, UserProgressionSaveType saveType, Action action)
    {
        lock (listeners) listeners[saveType] = listeners.GetValueOrDefault(saveType) + action;
    }

    private static void Remove(Dictionary<UserProgressionSaveType, Action> listeners, UserProgressionSaveType saveType, Action action)
    {
        lock (listeners)
            if (listeners.TryGetValue(saveType, out var known)) listeners[saveType] = (known - action)!;
    }

    private static void Run(Func<Listeners, Dictionary<UserProgressionSaveType, Action>> kind, IReadOnlyCollection<UserProgressionSaveType> saveTypes)
    {
        var now = Now;
        Run(kind(_withoutWorld), saveTypes);
        if (now != _withoutWorld) Run(kind(now), saveTypes);
    }

    /// <summary>
    /// Runs the listeners for these changes. Listeners for everything are called at each change, and a change of everything calls all listeners. Those that are added or removed meanwhile count from the next change on.
    /// </summary>
    private static void Run(Dictionary<UserProgressionSaveType, Action> listeners, IReadOnlyCollection<UserProgressionSaveType> saveTypes)
    {
        Action[] all;
        lock (listeners)
            all = saveTypes.Contains(UserProgressionSaveType.All)
                ? [.. listeners.Values]
                : [.. saveTypes.Append(UserProgressionSaveType.All).Select(type => listeners.GetValueOrDefault(type))!];
        foreach (var action in all)
            if (action != null) foreach (Action listener in action.GetInvocationList()) RunSafely(listener);
    }

    /// <summary>Runs a listener. If it fails, the others still run, and the event isn't repeated.</summary>
    private static void RunSafely(Action listener)
    {
        try
        {
            listener();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
