using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What scenes need besides made-up answers
public abstract partial class BaseTest
{
    /// <summary>Units that only this scene knows, also after <see cref="ResetAllProgressions"/>.</summary>
    protected internal readonly Dictionary<string, UnitConfiguration> _additionUnitConfigs = [];

    private CallbackGameObject? _routines;
    private Settings? _settings;

    /// <summary>Whatever the scene switches stays so, also after <see cref="ResetAllProgressions"/>.</summary>
    public Settings GetSettings() => _settings ??= new();

    /// <summary>In milliseconds, of which only whole seconds count.</summary>
    public static long GetRealtimeSinceStartup() => (long)Clock.RealNow * 1000;

    /// <summary>They go on until the scene is left.</summary>
    public Routine StartChildCoroutine(IEnumerator steps) => Routines.Run(steps);
    public void StopCoroutine(Routine routine) => Routines.Stop(routine);
    public void StopAllCoroutines() => Routines.StopAll();

    /// <summary>Leads to a screen of the scene, for screens and commands that ask menus for others.</summary>
    public static TestMenu<T> CreateTestMenu<T>(T instance, Action<T>? init = null) where T : Screen => new(instance, isTemplate: false, init);

    /// <summary>The screen is made when somebody first has a place for it.</summary>
    public static TestMenu<T> CreateTestExternalMenu<T>(Action<T>? init = null) where T : Screen => new(Templates.Get<T>(), isTemplate: true, init);

    /// <summary>It is drawn while it is shown, as the menus see to it in the game.</summary>
    public static void SubscribeToScreenVisibiltyEvents(IScreenVisibility screenVisibility)
    {
        screenVisibility.SubscribeToStartedShowing(static it => it.EnableRendering());
        screenVisibility.SubscribeToFinishedHiding(static it => it.DisableRendering());
    }

    private CallbackGameObject Routines => _routines == null ? _routines = new SceneObject("Routines").Add<CallbackGameObject>() : _routines;
}
