using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The battle that is shown.</summary>
/// <param name="Query">What of it has been shown already.</param>
/// <param name="Match">Whose turn it is on the screen.</param>
public sealed record BattleInView(
    KalnRunner? Runner, BattleConfiguration? Configuration, IGameModeSource? Mode, VisualBattleQuery? Query, IBattleStatisticQuery Statistics, ITimeQuery? Time,
    MatchView Match);

/// <summary>The scene's own parts, among which each battle is built.</summary>
/// <param name="Vignette">Holds the land around the board.</param>
/// <param name="Waves">Holds what is seen over the whole board.</param>
public sealed record BattleStage(
    SceneObject Board, SceneObject Vignette, SceneObject GlobalFx, SceneObject Waves, Projector LightmapProjector, GameCamera Camera,
    CameraMovement Movement, CameraTimelines Timelines);

/// <summary>How everything looks.</summary>
/// <param name="Models">Of the units in this battle.</param>
/// <param name="Progression">Knows which look the player has given a unit.</param>
public sealed record BattleLook(
    GameViewSetup Setup, KalnUniverse Universe, UnitIdToPrefabDictionary Models, KalnAbilityVisualBundleConfiguration Abilities, IUnitProgression Progression);

/// <summary>What lies over the board, and belongs to the menus.</summary>
public sealed record BattleScreens(
    KalnGameHud Hud, KalnUnitHudsContainer UnitHuds, IFlyoutManager Flyouts, ITooltipManager Tooltips, IWidgetPool Widgets, IBackButtonManager BackButton,
    IScreenVisibilityManager? Visibility, ITutorialManager? Tutorials);

/// <summary>What battles share with the rest of the game.</summary>
/// <param name="Routines">Runs the computer's turns.</param>
public sealed record BattleDevice(SoundPlayer Sounds, Settings? Settings, Behaviour Routines, IKalnLogger? Logger, int RaycastableLayers, int ScrollWheelSpeed);

/// <summary>Where a board is built, and from what.</summary>
/// <param name="Land">Holds what lies around the board.</param>
public sealed record BoardPlace(GameViewSetup Setup, KalnUniverse Universe, Camera Camera, IConfirmationCheckmark Checkmark, SceneObject Board, SceneObject Land);

/// <summary>What a board needs when a battle is fought on it.</summary>
/// <param name="Prepare">Gives visuals of the whole board all that they need to show a group.</param>
public sealed record BoardBattle(
    IGameModeSource Mode, int SpawnPointSetIndex, Settings Settings, SceneObject GlobalFx, SceneObject Waves, IKalnGameViews Views,
    Action<AbilityVisualsBase, GroupMessage> Prepare);
