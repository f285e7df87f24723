using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>What the battles of a player's modes need. <see cref="MenuSystems.CreateGameModeServices"/> makes it.</summary>
/// <param name="Tutorials">None where nobody is taught.</param>
/// <param name="Menus">What a mode shows of its own in a battle.</param>
public sealed record GameModeServices(
    UserProgression Player, GameConfigDto GameConfig, KalnUniverse Universe, IViewCommandExecutor Commands, IMenu<UnitDeploymentHud> DeploymentHud, IKalnLogger Logger,
    ITutorialStatus? Tutorials = null, MenuSystems? Menus = null);

public sealed partial class MenuSystems
{
    /// <summary>Takes the battles that begin where there is no game around the menus, as in galleries.</summary>
    internal (GameModeServices Services, Action Begin)? Instead { get; set; }

    public GameModeServices CreateGameModeServices()
    {
        if (Instead is { } instead) return instead.Services;
        var globals = Globals.Get();
        return new(
            Player, globals.gameConfigData.gameConfigDto!, globals.currentKalnUniverse, viewCommandExecutor, unitDeploymentHud, globals.logger, globals.tutorialStatus, this);
    }
}
