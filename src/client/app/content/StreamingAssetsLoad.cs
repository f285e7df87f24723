using System.Collections;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Reads built-in files by their path in the content folder.</summary>
public static class StreamingAssetsLoad
{
    private static string Root => Path.GetDirectoryName(ContentFolder.Of("game"))!;

    /// <param name="fileName">The path; a full one is used unchanged.</param>
    /// <param name="onDone">Called in a later frame with the text, which is empty if the file can't be read.</param>
    public static void LoadAsync(string fileName, Action<string> onDone) => World.Current.Begin(async () =>
    {
        var reading = Task.Run(() =>
        {
            try
            {
                return (Text: File.ReadAllText(Path.Combine(Root, fileName)), Error: null);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                return (Text: "", Error: (string?)e.Message);
            }
        });
        // On a busy machine the file may already be loaded here, so the callback is delayed in any case.
        await Task.Yield();
        var (text, error) = await reading;
        if (error != null) QMLogger.LogError("StreamingAssetsLoad.LoadAsyncUsingWebRequest EngineWebRequest failed with error: " + error);
        onDone(text);
    });

    /// <summary>Returns a routine that copies a file in each frame to the same path in the persistent folder.</summary>
    /// <param name="skipIfPresent">Whether existing files are kept.</param>
    public static IEnumerator LoadToPersistentData(IEnumerable<string> paths, bool skipIfPresent)
    {
        foreach (var path in paths)
        {
            var target = Path.Combine(PathHelper.GetPersistentDataPath(), path);
            if (skipIfPresent && File.Exists(target)) continue;
            Error? error = null;
            new MockFileWebRequester(Root, diskFullChance: 0).Request(path, target, 0, (_, fault) => error = fault);
            if (error != null) QMLogger.LogError($"{path} was not copied to the persistent folder: {error.errorCode} {error.message}");
            yield return null;
        }
    }
}

public static class AssetBundleSetup
{
    /// <summary>The folder for downloaded packages and sounds.</summary>
    public static string GetBundlesPersistentDataRoot() => Directory.CreateDirectory(Path.Combine(PathHelper.GetPersistentDataPath(), "Bundles")).FullName;
}
