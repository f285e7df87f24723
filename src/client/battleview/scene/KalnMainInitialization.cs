using KalnBattle;

namespace KalnClient;

/// <summary>The start values of the battle scene.</summary>
public sealed class KalnMainInitialization
{
    /// <summary>Whether a tool has provided the battle, instead of a game mode.</summary>
    public bool ProvidedBattle;
    public IGameModeSource? StartingGameMode;
    public BattleConfiguration? StartingBattle;
    public Action<KalnMainView>? OnBattleInitialized;

    /// <summary>The scene that follows the battle; null for the menus.</summary>
    public KalnScene? OverrideMetaScene;

    /// <summary>Releases the battle on the way back to the menus.</summary>
    public void OnLoadToMeta() => (StartingGameMode, StartingBattle) = (null, null);
}
