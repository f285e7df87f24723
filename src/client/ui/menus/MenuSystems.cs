using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>All menus of the game, and the services that they share.</summary>
public sealed partial class MenuSystems
{
    /// <summary>Starts battles; null where no battles are possible.</summary>
    public IBattles? Battles { get; set; }

    /// <summary>Made once, like all services here, while menus are destroyed with their scenes.</summary>
    public IBackButtonManager BackButtonManager { get => field ??= new BackButtonManager(null); init; }
    public IFlyoutManager FlyoutManager { get => field ??= KalnClient.FlyoutManager.Create(); init; }
    public ITooltipManager TooltipManager { get => field ??= KalnClient.TooltipManager.Create(BackButtonManager, WidgetPool); init; }
    public IScreenVisibilityManager VisibilityManager { get => field ??= new ScreenVisibilityManager(null); init; }
    public IWidgetPool WidgetPool
    {
        get => field ??= new WidgetPool { Menus = this };
        init
        {
            field = value;
            if (value is WidgetPool pool) pool.Menus = this;
        }
    }

    /// <summary>Carries out the actions of buttons.</summary>
    public IViewCommandExecutor viewCommandExecutor { get => field ??= new ViewCommandExecutor(this); init; }

    /// <summary>Null where battles are not counted.</summary>
    public LocalCampaign Campaign { get; set; } = null!;

    /// <summary>The player whose state the menus show.</summary>
    [field: MaybeNull]
    public UserProgression Player
    {
        get;
        set
        {
            field = value;
            (WidgetPool as WidgetPool)?.Init(value.playerProgression, value.UnitProgression, value.FeatureUnlocker);
        }
    }

    public void PrewarmWidgets(IReadOnlyList<PrewarmWidget> widgets)
    {
        var last = Stopwatch.GetTimestamp();
        foreach (var (find, amount) in widgets)
        {
            if (amount < 1 || WidgetPool is not WidgetPool pool) continue;
            var template = find(pool);
            pool.Prewarm(template, amount);
            KalnViewLogger.Log($"Prewarmed {amount} {template.SceneObject.Name} widgets in {Stopwatch.GetElapsedTime(last).TotalMilliseconds:0.#}ms", LogLevel.Info);
            last = Stopwatch.GetTimestamp();
        }
    }
}
