/*
 * Keeps the current game configuration and the current global one, and replaces them from JSON
 * text. Each Load reads the whole document first and stores the result only on success, so readers
 * see the former or the new configuration and never a mix. Take stores an object that was made
 * elsewhere, without reading anything. The global configuration is read by a separate static class
 * and kept together with the hash passed to Load.
 */
using KalnCore;

namespace KalnMeta;

public interface IGameConfigData
{
    /// <summary>
    /// Lets code read the configuration without being able to replace it. It is null until there is
    /// one, and a reference that was kept does not follow a later load.
    /// </summary>
    GameConfigDto? gameConfigDto { get; }
}

/// <summary>Holds the game configuration that was loaded last.</summary>
public sealed class GameConfigData(IKalnLogger logger, GameConfigDto? gameConfig = null) : IGameConfigData
{
    public GameConfigDto? gameConfigDto { get; private set; } = gameConfig;

    /// <summary>Takes over another configuration.</summary>
    public void Take(GameConfigDto gameConfig) => gameConfigDto = gameConfig;

    /// <returns>False for a document that can't be read; the former configuration stays then.</returns>
    public bool Load(string json)
    {
        try
        {
            // A document without clientGameConfig counts as unreadable: the exception comes before
            // the assignment and is caught below, so the property keeps its value.
            gameConfigDto = Json.DeserializeObject<GameConfigWrapperDto>(json, nameof(GameConfigData))?.clientGameConfig
                ?? throw new InvalidDataException("There is no clientGameConfig");
            return true;
        }
        catch (Exception exception)
        {
            logger.Log("Failed to deserialize game config: " + exception.Message, LogTopic.Configuration, LogLevel.Error);
            return false;
        }
    }
}

/// <summary>Holds the global configuration that was loaded last.</summary>
public sealed class GlobalConfigData(IKalnLogger logger, GlobalConfigDto? globalConfig = null)
{
    public GlobalConfigDto? globalConfigDto { get; private set; } = globalConfig;
    /// <summary>
    /// Changes only in Load; Take leaves it as it was.
    /// </summary>
    public string? globalConfigHash { get; private set; }

    /// <inheritdoc cref="GameConfigData.Take"/>
    public void Take(GlobalConfigDto globalConfig) => globalConfigDto = globalConfig;

    /// <inheritdoc cref="GameConfigData.Load"/>
    public bool Load(string json, string hash)
    {
        // The reason for a null result is already logged by then. Leaving here touches neither the
        // configuration nor the hash, so the two still belong together.
        if (GlobalGameConfigDataDeserializer.Deserialize(json, logger) is not { } config) return false;
        (globalConfigDto, globalConfigHash) = (config, hash);
        return true;
    }
}

public static class GlobalGameConfigDataDeserializer
{
    public static GlobalConfigDto? Deserialize(string json, IKalnLogger logger)
    {
        try
        {
            // An empty result is turned into an exception, so that it is logged and answered with
            // null in the same way as malformed text.
            return Json.Read(() => GameContent.ReadGlobal(json), nameof(GlobalConfigData)) ?? throw new InvalidDataException("There is nothing in it");
        }
        catch (Exception exception)
        {
            logger.Log("Failed to deserialize global config: " + exception.Message, LogTopic.Configuration, LogLevel.Error);
            return null;
        }
    }
}
