using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The objects that the game modes of a player need. They are collected by <see cref="BattleMenus.CreateGameModeServices"/>.</summary>
/// <param name="Tutorials">Null where there are no tutorials.</param>
/// <param name="Menus">The menus, for displays that a mode adds to its battles.</param>
public sealed record GameModeServices(
    UserProgression Player, GameConfigDto GameConfig, KalnUniverse Universe, IViewCommandExecutor Commands, IMenu<UnitDeploymentHud>? DeploymentHud, IKalnLogger Logger,
    ITutorialStatus? Tutorials = null, MenuSystems? Menus = null);
