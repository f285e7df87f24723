using System.Runtime.CompilerServices;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// What concerns the whole application, for whoever listens. Listeners are held until they are removed, and run in the order in which they came. Games that
/// run side by side in one process hear nothing of each other.
/// </summary>
public static class GlobalEvents
{
    private static readonly ConditionalWeakTable<World, Listeners> _ofWorlds = [];

    /// <summary>Of those who came before there was a world, or need none. They hear of every change.</summary>
    private static readonly Listeners _withoutWorld = new();

    /// <summary>A player who is loaded beside the game belongs to it, too.</summary>
    private static Listeners Now => World.Nearest is { } world ? _ofWorlds.GetValue(world, _ => new()) : _withoutWorld;

    private sealed class Listeners
    {
        public readonly Dictionary<UserProgressionSaveType, Action> OncePerFrame = [], EveryTime = [];
        public Action? GameStateSynced, DebugRefreshStores;
        public Action<Button> ButtonClicked = null!;
        public Action<TutorialAction>? TutorialAction;
    }

    /// <summary>A state of the server has been taken.</summary>
    public static Action? onGameStateSynced { get => Now.GameStateSynced; set => Now.GameStateSynced = value; }

    /// <summary>A developer wants to see shops anew.</summary>
    public static Action? onDebugRefreshStores { get => Now.DebugRefreshStores; set => Now.DebugRefreshStores = value; }

    /// <summary>Somebody has tapped a button of a screen.</summary>
    public static Action<Button> onButtonClicked { get => Now.ButtonClicked; set => Now.ButtonClicked = value; }

    /// <summary>Whether there is a connection now. Each thread has its own listeners: tests run side by side, the game has one.</summary>
    [ThreadStatic] public static Action<bool>? onConnectivityChanged;

    /// <summary>A step of a tutorial has done this.</summary>
    public static Action<TutorialAction>? onTutorialAction { get => Now.TutorialAction; set => Now.TutorialAction = value; }

    /// <summary>Runs when the state was written, once a frame at most.</summary>
    public static void AddGameStateUpdatedPerFrameAction(UserProgressionSaveType saveType, Action action) => Add(Now.OncePerFrame, saveType, action);
    public static void RemoveGameStateUpdatedPerFrameAction(UserProgressionSaveType saveType, Action action) => Remove(Now.OncePerFrame, saveType, action);

    /// <summary>Runs at each change, before it is written.</summary>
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

    /// <summary>Who listens to everything hears of each change, and a change of everything reaches all. Listeners that come or go meanwhile count from the next one.</summary>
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

    /// <summary>One who fails must neither keep the others from hearing of it nor bring the same news back with each frame.</summary>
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
