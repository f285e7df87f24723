using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>What the battles of a player's modes need. <see cref="MenuSystems.CreateGameModeServices"/> makes it.</summary>
/// <param name="Tutorials">None where nobody is taught.</param>
public sealed record GameModeServices(
    UserProgression Player, GameConfigDto GameConfig, KalnUniverse Universe, IViewCommandExecutor Commands, IMenu<UnitDeploymentHud> DeploymentHud, IKalnLogger Logger,
    ITutorialStatus? Tutorials = null);

public sealed partial class MenuSystems
{
    public GameModeServices CreateGameModeServices()
    {
        var globals = Globals.Get();
        return new(
            Player, globals.gameConfigData.gameConfigDto!, globals.currentKalnUniverse, viewCommandExecutor, unitDeploymentHud, globals.logger, globals.tutorialStatus);
    }
}
