namespace KalnClient;

/// <summary>The scenes that can be loaded, by their names.</summary>
public enum KalnScene
{
    KalnMeta = 0,
    KalnBattle = 1,
    Loader = 2,
    Download = 3,
    _test_all = 4,
    Maintenance = 5,
    ForceClientUpdate = 6,
    KalnReplays = 7,
    KalnSandbox = 8,
    KalnEndlessBattles = 9,
    KalnSyncPvp = 10,
    DiskFull = 11,
    Suspended = 12,
    AutomaticTesting = 13,
    MarketingCleanHds = 14,
}
