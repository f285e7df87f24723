/*
 * Checks the main-thread dispatcher, the index of asset bundles by plain name and the memory
 * reading. Failures in the first two surface as log lines, so those tests create a RecordedLog
 * first and assert on its lines as well as on results.
 */
namespace KalnCore.Tests;

public class ServicesTests
{
    [Fact]
    public void DispatchedJobsRunOnceInOrderAndAFailureCostsNoOther()
    {
        using var log = new RecordedLog();
        var dispatcher = new MainThreadDispatcher();
        var ran = new List<int>();
        dispatcher.Dispatch(() => ran.Add(1));
        dispatcher.Dispatch(() => throw new InvalidOperationException("broken job"));
        // A null job is accepted and logs nothing: the single line asserted below belongs to the
        // broken job.
        dispatcher.Dispatch(null);
        // The inner job is queued while Update runs, so it waits for the next one: ran is [1, 2]
        // first and [1, 2, 3] later.
        dispatcher.Dispatch(() => dispatcher.Dispatch(() => ran.Add(3)));
        dispatcher.Dispatch(() => ran.Add(2));
        dispatcher.Update();
        Assert.Equal([1, 2], ran);
        Assert.Contains("broken job", Assert.Single(log.Lines));
        dispatcher.Update();
        dispatcher.Update();
        Assert.Equal([1, 2, 3], ran);
    }

    /// <summary>
    /// A name that is nothing but separator and hash stays whole. In the last case 28 digits and
    /// the four characters of ".BNK" make up the 32 after the underscore, so the extension goes
    /// too.
    /// </summary>
    [Theory]
    [InlineData("units_0123456789abcdef0123456789abcdef", "units")]
    [InlineData("_0123456789abcdef0123456789abcdef", "_0123456789abcdef0123456789abcdef")]
    [InlineData("voices_en_0123.bnk", "voices_en.bnk")]
    [InlineData("voices.wem", "voices.wem")]
    [InlineData("voices_en_0123456789abcdef0123456789ab.BNK", "voices_en")]
    public void PackageNamesLoseTheirHash(string name, string plain) => Assert.Equal(plain, AssetBundleManifestInfo.GetBundleNameWithoutHash(name));

    [Fact]
    public void PackagesAreFoundByPlainName()
    {
        using var log = new RecordedLog();
        const string hash = "_0123456789abcdef0123456789abcdef";
        var manifest = QMAssetBundleManifestLoader.Load("""{"assetBundles":{"unitsHASH":{"size":5,"allDependencies":["fonts"]}}}""".Replace("HASH", hash), "1.2")!;
        var info = new AssetBundleManifestInfo(manifest);
        Assert.Equal(("1.2", "units" + hash, "other"), (manifest.version, info.GetNameWithHash("units"), info.GetNameWithHash("other")));
        Assert.Equal(["fonts"], info.GetAllDependencies("units"));
        Assert.Empty(log.Lines);
        // An unknown name comes back unchanged from GetNameWithHash without a log line, but asking
        // for its dependencies logs an error.
        Assert.Empty(info.GetAllDependencies("other"));
        Assert.Equal("Error Can't find bundle: other", Assert.Single(log.Lines));

        Assert.Null(QMAssetBundleManifestLoader.Load("[1]", "1.3"));
        Assert.Contains("version 1.3: ", log.Lines[^1]);
        // With a dash and another hash this key still reduces to "units", and two bundles can't
        // share a plain name.
        manifest.assetBundles["units-0123456789abcdef0123456789abcdee"] = new();
        Assert.Throws<ArgumentException>(() => new AssetBundleManifestInfo(manifest));
    }

    [Fact]
    public void MemoryIsRead() => Assert.InRange(Performance.GetProcessMb(), 1, 1_000_000);
}
