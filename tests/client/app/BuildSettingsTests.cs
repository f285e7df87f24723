/*
 * Checks the folder in which package addresses begin, by loading settings from a temporary file
 * and asking PackageDownloadUrl for its paths.
 */
using Engine;

namespace KalnClient.Tests;

public class BuildSettingsTests
{
    /// <summary>Hosts that know nothing of such folders have one for all builds.</summary>
    [Theory]
    [InlineData("{}", "bundles")]
    [InlineData("""{"assetBundlesBucket": "spring/desktop"}""", "spring/desktop")]
    [InlineData("""{"assetBundlesBucket": ""}""", null)]
    [InlineData("""{"assetBundlesBucket": null}""", null)]
    public void PackagesAreAskedForInTheFolderOfTheBuild(string settings, string? folder)
    {
        var path = Path.GetTempFileName();
        try
        {
            File.WriteAllText(path, settings);
            BuildSettings.Current = BuildSettings.Load(path);
            // An empty or null bucket falls back to a folder named after the version of the
            // engine's assembly, which no attribute could hold as a constant.
            folder ??= $"{typeof(World).Assembly.GetName().Version}/md5";
            Assert.Equal(($"{folder}/manifest_7.json", $"{folder}/a1.json"), (PackageDownloadUrl.GetManifestPath("7"), PackageDownloadUrl.GetPath("a1")));
            Assert.True(ContentFileNames.IsSafe(PackageDownloadUrl.GetPath("a1")));
        }
        finally
        {
            // Current is static, so other tests would otherwise go on with this folder.
            BuildSettings.Current = new();
            File.Delete(path);
        }
    }
}
