using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Loads scenes by their names and writes down which.</summary>
public static class SceneLoader
{
    /// <returns>None, and a fault in the log, when there is no such scene.</returns>
    public static string? GetScenePath(string sceneName)
    {
        var path = Scenes.All.FirstOrDefault(it => NameOf(it).Equals(sceneName, StringComparison.OrdinalIgnoreCase));
        if (path == null)
            KalnViewLogger.Log($"Scene \"{sceneName}\" not found in scenes list", LogLevel.Error, StackDict.New("availableScenes", $"[{string.Join(", ", Scenes.All.Select(NameOf))}]"));
        return path;
    }

    /// <summary>It takes the place of the open ones.</summary>
    /// <param name="request">What the scene shall begin with.</param>
    public static void LoadScene(string sceneName, object? request = null)
    {
        var path = GetScenePath(sceneName) ?? sceneName;
        QMLogger.LogDebug($"Loading scene \"{sceneName}\" with path \"{path}\"");
        Scenes.Load(path, request);
    }

    /// <param name="request">What the scene shall begin with.</param>
    public static SceneLoad LoadSceneAsync(string sceneName, object? request = null)
    {
        var path = GetScenePath(sceneName) ?? sceneName;
        QMLogger.LogDebug($"Async Loading scene \"{sceneName}\" with path \"{path}\"");
        return Scenes.LoadAsync(path, request: request);
    }

    private static string NameOf(string path) => Path.GetFileNameWithoutExtension(path);
}
