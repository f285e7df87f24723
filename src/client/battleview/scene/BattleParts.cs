using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The battle and its state in the view.</summary>
/// <param name="Query">Answers questions about the part of the battle that has been shown.</param>
/// <param name="Match">Knows whose turn is shown on the screen.</param>
public sealed record BattleInView(
    KalnRunner? Runner, BattleConfiguration? Configuration, IGameModeSource? Mode, VisualBattleQuery? Query, IBattleStatisticQuery Statistics, ITimeQuery? Time,
    MatchView Match);

/// <summary>The permanent objects of the scene, below which each battle is built.</summary>
/// <param name="Vignette">The parent of the land around the board.</param>
/// <param name="Waves">The parent of visuals for the whole board.</param>
public sealed record BattleStage(
    SceneObject Board, SceneObject Vignette, SceneObject GlobalFx, SceneObject Waves, Projector LightmapProjector, GameCamera Camera,
    CameraMovement Movement, CameraTimelines Timelines);

/// <summary>The objects that determine how units and boards look.</summary>
/// <param name="Models">The models of the units in this battle.</param>
/// <param name="Progression">Knows the skins that the player has chosen for his units.</param>
public sealed record BattleLook(
    GameViewSetup Setup, KalnUniverse Universe, UnitIdToPrefabDictionary Models, KalnAbilityVisualBundleConfiguration Abilities, IUnitProgression Progression);

/// <summary>The screens over the board that belong to the menus.</summary>
public sealed record BattleScreens(
    KalnGameHud Hud, KalnUnitHudsContainer UnitHuds, IFlyoutManager Flyouts, ITooltipManager Tooltips, IWidgetPool Widgets, IBackButtonManager BackButton,
    IScreenVisibilityManager? Visibility, ITutorialManager? Tutorials);

/// <summary>The objects that battles share with the rest of the game.</summary>
/// <param name="Routines">Runs the turns of the computer.</param>
public sealed record BattleDevice(SoundPlayer Sounds, Settings? Settings, Behaviour Routines, IKalnLogger? Logger, int RaycastableLayers, int ScrollWheelSpeed);

/// <summary>The place where a board is built, and the objects that are needed for it.</summary>
/// <param name="Land">The parent of the land around the board.</param>
public sealed record BoardPlace(GameViewSetup Setup, KalnUniverse Universe, Camera Camera, IConfirmationCheckmark Checkmark, SceneObject Board, SceneObject Land);

/// <summary>The objects that a board needs for a battle.</summary>
/// <param name="Prepare">Gives visuals of the whole board the objects that they need to show a group.</param>
public sealed record BoardBattle(
    IGameModeSource Mode, int SpawnPointSetIndex, Settings Settings, SceneObject GlobalFx, SceneObject Waves, IKalnGameViews Views,
    Action<AbilityVisualsBase, GroupMessage> Prepare);
