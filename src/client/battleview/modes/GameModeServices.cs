using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>What the battles of a player's modes need. <see cref="BattleMenus.CreateGameModeServices"/> makes it.</summary>
/// <param name="Tutorials">None where nobody is taught.</param>
/// <param name="Menus">What a mode shows of its own in a battle.</param>
public sealed record GameModeServices(
    UserProgression Player, GameConfigDto GameConfig, KalnUniverse Universe, IViewCommandExecutor Commands, IMenu<UnitDeploymentHud>? DeploymentHud, IKalnLogger Logger,
    ITutorialStatus? Tutorials = null, MenuSystems? Menus = null);
