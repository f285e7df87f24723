using System.Collections;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Reads the files that came with the game, by their path below its content.</summary>
public static class StreamingAssetsLoad
{
    private static string Root => Path.GetDirectoryName(ContentFolder.Of("game"))!;

    /// <param name="fileName">A full path is taken as it is.</param>
    /// <param name="onDone">In a later frame; hears an empty text where the file cannot be read.</param>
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
        // On a busy machine it may have been read by now.
        await Task.Yield();
        var (text, error) = await reading;
        if (error != null) QMLogger.LogError("StreamingAssetsLoad.LoadAsyncUsingWebRequest EngineWebRequest failed with error: " + error);
        onDone(text);
    });

    /// <summary>A routine that copies a file each frame to the same path below the persistent folder.</summary>
    /// <param name="skipIfPresent">What is there stays as it is.</param>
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
    /// <summary>Where packages and sounds are kept that come after the game did.</summary>
    public static string GetBundlesPersistentDataRoot() => Directory.CreateDirectory(Path.Combine(PathHelper.GetPersistentDataPath(), "Bundles")).FullName;
}
