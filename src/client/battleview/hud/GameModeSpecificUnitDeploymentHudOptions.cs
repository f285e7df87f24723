namespace KalnClient;

/// <summary>What a game mode asks of the deployment.</summary>
public sealed class GameModeSpecificUnitDeploymentHudOptions
{
    public int? enemyPower;
    public bool ShowRemoveAllHeroesButton = true;
    public bool supportsMachinesOfWar;

    /// <summary>Starting needs a connection.</summary>
    public bool isOnlineOnly;
}
