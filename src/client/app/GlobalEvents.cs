#nullable disable annotations // events without listeners
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// What concerns the whole application, for whoever listens. Listeners are held until they are removed, and run in the order in which they came.
/// </summary>
public static class GlobalEvents
{
    /// <summary>A state of the server has been taken.</summary>
    public static Action onGameStateSynced;

    /// <summary>Somebody has tapped a button of a screen.</summary>
    public static Action<Button> onButtonClicked;

    /// <summary>Whether there is a connection now. Each thread has its own listeners: tests run side by side, the game has one.</summary>
    [ThreadStatic] public static Action<bool> onConnectivityChanged;

    /// <summary>A step of a tutorial has done this.</summary>
    public static Action<TutorialAction> onTutorialAction;

    private static readonly Dictionary<UserProgressionSaveType, Action> _onGameStateUpdatedOncePerFrame = [], _onGameStateUpdatedEveryTime = [];

    /// <summary>Runs when the state was written, once a frame at most.</summary>
    public static void AddGameStateUpdatedPerFrameAction(UserProgressionSaveType saveType, Action action) => Add(_onGameStateUpdatedOncePerFrame, saveType, action);
    public static void RemoveGameStateUpdatedPerFrameAction(UserProgressionSaveType saveType, Action action) => Remove(_onGameStateUpdatedOncePerFrame, saveType, action);

    /// <summary>Runs at each change, before it is written.</summary>
    public static void AddGameStateUpdatedEveryTimeAction(UserProgressionSaveType saveType, Action action) => Add(_onGameStateUpdatedEveryTime, saveType, action);
    public static void RemoveGameStateUpdatedEveryTimeAction(UserProgressionSaveType saveType, Action action) => Remove(_onGameStateUpdatedEveryTime, saveType, action);

    public static void GameStateUpdatedOncePerFrame(IReadOnlyCollection<UserProgressionSaveType> saveTypes) => Run(_onGameStateUpdatedOncePerFrame, saveTypes);
    public static void GameStateUpdatedEveryTime(IReadOnlyCollection<UserProgressionSaveType> saveTypes) => Run(_onGameStateUpdatedEveryTime, saveTypes);
    public static void GameStateSynced() => onGameStateSynced?.Invoke();
    public static void ButtonClicked(Button button) => onButtonClicked?.Invoke(button);
    public static void ConnectivityChanged(bool online) => onConnectivityChanged?.Invoke(online);

    private static void Add(Dictionary<UserProgressionSaveType, Action> listeners, UserProgressionSaveType saveType, Action action) =>
        listeners[saveType] = listeners.GetValueOrDefault(saveType) + action;

    private static void Remove(Dictionary<UserProgressionSaveType, Action> listeners, UserProgressionSaveType saveType, Action action) =>
        listeners[saveType] = listeners.GetValueOrDefault(saveType) - action;

    /// <summary>Who listens to everything hears of each change, and a change of everything reaches all. Listeners that come or go meanwhile count from the next one.</summary>
    private static void Run(Dictionary<UserProgressionSaveType, Action> listeners, IReadOnlyCollection<UserProgressionSaveType> saveTypes)
    {
        Action[] all = saveTypes.Contains(UserProgressionSaveType.All)
            ? [.. listeners.Values]
            : [.. saveTypes.Append(UserProgressionSaveType.All).Select(type => listeners.GetValueOrDefault(type))];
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
