namespace KalnCore.Tests;

public class FolderLockTests
{
    [Fact]
    public void AFolderBelongsToOneProcessAtATime()
    {
        var folder = Directory.CreateTempSubdirectory("kaln-lock").FullName;
        try
        {
            Directory.CreateDirectory(Path.Combine(folder, ".open"));
            using (new FileStream(Path.Combine(folder, ".open", "lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None))
                Assert.Throws<FolderInUseException>(() => FolderLock.Take(folder));
            FolderLock.Take(folder);
            FolderLock.Take(Path.Combine(folder, "."));

            // Somebody thinks that it is in the way.
            Directory.Delete(Path.Combine(folder, ".open"), recursive: true);
            Beside.Wait(() => Directory.Exists(Path.Combine(folder, ".open")), () => FolderLock.Renew(folder));
            Assert.Throws<IOException>(() => new FileStream(Path.Combine(folder, ".open", "lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
