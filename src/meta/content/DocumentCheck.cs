using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>Finds what this version can't read of a document from elsewhere: a server's game configuration or a player's saved state.</summary>
public static class DocumentCheck
{
    private const string Envelope = "clientGameConfig";

    /// <returns>The kind of the document; null when it is neither.</returns>
    /// <exception cref="JsonException">The text itself is damaged.</exception>
    public static string? Run(string text, Action<string> onFault)
    {
        var isAsWritten = SavedDataDigest.Check(text, out var json);
        var document = JObject.Parse(json);
        if (document[Envelope] is JObject game)
        {
            CheckGame(game, onFault);
            return "a game configuration";
        }
        if (document["units"] is not JObject || document["player"] is not JObject) return null;
        if (!isAsWritten) onFault("it has changed since the game wrote it");
        SavedDataJson.Deserialize<UserProgressionData>(json, onFault);
        return "a player's state";
    }

    private static void CheckGame(JObject game, Action<string> onFault)
    {
        var serializer = ContentReader.Create();
        serializer.Error += (_, error) =>
        {
            error.ErrorContext.Handled = true;
            if (error.CurrentObject == error.ErrorContext.OriginalObject) onFault(error.ErrorContext.Error.Message);
        };
        using JTokenReader reader = new(game);
        if (serializer.Deserialize<GameConfigDto>(reader) is { } config) new GameConfigIntegrityValidator(config, "", new FaultLogger(onFault)).Validate();
    }

    private sealed class FaultLogger(Action<string> onFault) : LoggerBase
    {
        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
        {
            if (level >= LogLevel.Warning) onFault(message);
        }
    }
}
