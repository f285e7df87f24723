using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

// Helpers for scenes
public abstract partial class BaseTest
{
    /// <summary>Units that only this scene has. They stay after <see cref="ResetAllProgressions"/>.</summary>
    protected internal readonly Dictionary<string, UnitConfiguration> _additionUnitConfigs = [];

    private CallbackGameObject? _routines;
    private Settings? _settings;

    /// <summary>Returns the settings, which stay after <see cref="ResetAllProgressions"/>.</summary>
    public Settings GetSettings() => _settings ??= new();

    /// <summary>Returns the time in milliseconds, rounded down to whole seconds.</summary>
    public static long GetRealtimeSinceStartup() => (long)Clock.RealNow * 1000;

    /// <summary>Runs steps until they are over or the scene is left.</summary>
    public Routine StartChildCoroutine(IEnumerator steps) => Routines.Run(steps);
    public void StopCoroutine(Routine routine) => Routines.Stop(routine);
    public void StopAllCoroutines() => Routines.StopAll();

    /// <summary>Returns a menu for an existing screen of the scene, for screens and commands that need menus.</summary>
    public static TestMenu<T> CreateTestMenu<T>(T instance, Action<T>? init = null) where T : Screen => new(instance, isTemplate: false, init);

    /// <summary>Returns a menu whose screen is created when it is first needed.</summary>
    public static TestMenu<T> CreateTestExternalMenu<T>(Action<T>? init = null) where T : Screen => new(Menu<T>.Prefab, isTemplate: true, init);

    /// <summary>Draws a screen only while it is shown, as the menus do in the game.</summary>
    public static void SubscribeToScreenVisibiltyEvents(IScreenVisibility screenVisibility)
    {
        screenVisibility.SubscribeToStartedShowing(static it => it.EnableRendering());
        screenVisibility.SubscribeToFinishedHiding(static it => it.DisableRendering());
    }

    private CallbackGameObject Routines => _routines == null ? _routines = new SceneObject("Routines").Add<CallbackGameObject>() : _routines;
}
