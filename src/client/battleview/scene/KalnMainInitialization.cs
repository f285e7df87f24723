using KalnBattle;

namespace KalnClient;

/// <summary>What the battle scene is to show when it starts.</summary>
public sealed class KalnMainInitialization
{
    public bool StartEditing, StartViewing;

    /// <summary>The battle is given rather than asked for.</summary>
    public bool ProvidedBattle;
    public BoardConfiguration? StartingBoard;
    public IGameModeSource? StartingGameMode;
    public BattleConfiguration? StartingBattle;
    public Action? OnBattleInitialized;

    /// <summary>Where the player goes afterwards, if not to the menus.</summary>
    public KalnScene? OverrideMetaScene;

    /// <summary>Lets go of the battle on the way back to the menus.</summary>
    public void OnLoadToMeta() => (StartingBoard, StartingGameMode, StartingBattle) = (null, null, null);
}
