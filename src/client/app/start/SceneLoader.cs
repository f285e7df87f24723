using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Loads scenes by their names and logs them.</summary>
public static class SceneLoader
{
    /// <returns>Null if there is no such scene, which is logged as an error.</returns>
    public static string? GetScenePath(string sceneName)
    {
        var path = Scenes.All.FirstOrDefault(it => NameOf(it).Equals(sceneName, StringComparison.OrdinalIgnoreCase));
        if (path == null)
            KalnViewLogger.Log($"Scene \"{sceneName}\" not found in scenes list", LogLevel.Error, StackDict.New("availableScenes", $"[{string.Join(", ", Scenes.All.Select(NameOf))}]"));
        return path;
    }

    /// <summary>Loads a scene, which replaces the open ones.</summary>
    /// <param name="request">The scene's start values.</param>
    public static void LoadScene(string sceneName, object? request = null)
    {
        var path = GetScenePath(sceneName) ?? sceneName;
        QMLogger.LogDebug($"Loading scene \"{sceneName}\" with path \"{path}\"");
        Scenes.Load(path, request);
    }

    /// <param name="request">The scene's start values.</param>
    public static SceneLoad LoadSceneAsync(string sceneName, object? request = null)
    {
        var path = GetScenePath(sceneName) ?? sceneName;
        QMLogger.LogDebug($"Async Loading scene \"{sceneName}\" with path \"{path}\"");
        return Scenes.LoadAsync(path, request: request);
    }

    private static string NameOf(string path) => Path.GetFileNameWithoutExtension(path);
}
