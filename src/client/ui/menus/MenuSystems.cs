#nullable disable annotations // services come with the menus that need them
using KalnMeta;

namespace KalnClient;

/// <summary>Every menu of the game, and the services that menus share.</summary>
public sealed partial class MenuSystems
{
    public IMenu<KalnGameHud> kalnGameHud { get; init; }
    public IMenu<KalnUnitHudsContainer> kalnUnitHudsContainer { get; init; }
    public IMenu<UnitDeploymentHud> unitDeploymentHud { get; init; }
    public IMenu<UnitDraftingHud> unitDraftingHud { get; init; }
    public IMenu<ReplayHud> replayHud { get; init; }
    public IMenu<UserReplayHud> userReplayHud { get; init; }
    public IMenu<InvisibleTapReplayHud> invisibleTapReplayHud { get; init; }
    public IMenu<GuildBossHud> guildBossHud { get; init; }

    public IFlyoutManager FlyoutManager { get; init; }
    public IWidgetPool WidgetPool
    {
        get;
        init
        {
            field = value;
            if (value is WidgetPool pool) pool.Menus = this;
        }
    }

    public ITooltipManager TooltipManager { get; init; }
    public IBackButtonManager BackButtonManager { get; init; }
    public IScreenVisibilityManager VisibilityManager { get; init; }

    /// <summary>What buttons ask for.</summary>
    public IViewCommandExecutor viewCommandExecutor { get => field ??= new ViewCommandExecutor(this); init; }

    /// <summary>None where there is no way into a battle.</summary>
    public LocalCampaign Campaign { get; set; }

    /// <summary>Whose state the menus show.</summary>
    public UserProgression Player { get; set; }

    /// <summary>Gives a screen the services that all share.</summary>
    public void InitScreen(Screen screen) => screen.InitServices(WidgetPool, TooltipManager, FlyoutManager);
}
