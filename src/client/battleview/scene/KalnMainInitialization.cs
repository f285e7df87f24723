using KalnBattle;

namespace KalnClient;

/// <summary>What the battle scene is to show when it starts.</summary>
public sealed class KalnMainInitialization
{
    /// <summary>The battle is given rather than asked for.</summary>
    public bool ProvidedBattle;
    public IGameModeSource? StartingGameMode;
    public BattleConfiguration? StartingBattle;
    public Action<KalnMainView>? OnBattleInitialized;

    /// <summary>Where the player goes afterwards, if not to the menus.</summary>
    public KalnScene? OverrideMetaScene;

    /// <summary>Lets go of the battle on the way back to the menus.</summary>
    public void OnLoadToMeta() => (StartingGameMode, StartingBattle) = (null, null);
}
