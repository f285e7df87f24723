/*
 * Checks that FolderLock gives a folder to one process at a time and clears away only abandoned
 * folders. A lock is the file .open/lock held open without sharing, so the tests play the other
 * process by opening that file themselves, or leave it unheld to imitate a process that has ended.
 */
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
            // The same process may take its folder again, even under another spelling of the path.
            FolderLock.Take(Path.Combine(folder, "."));

            // Somebody thinks that it is in the way.
            Directory.Delete(Path.Combine(folder, ".open"), recursive: true);
            Beside.Wait(() => Directory.Exists(Path.Combine(folder, ".open")), () => FolderLock.Renew(folder));
            // That the folder is back isn't enough: opening fails only if Renew also holds the new
            // lock file.
            Assert.Throws<IOException>(() => new FileStream(Path.Combine(folder, ".open", "lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    [Fact]
    public void OnlyWhatOwnProcessesHaveLeftIsClearedAway()
    {
        // The random prefix keeps TakeNew away from folders of other runs.
        var prefix = $"kaln-{Guid.NewGuid()}-";
        // Nobody can delete the third; where an administrator could, it belongs to somebody else.
        List<string> folders = [.. Enumerable.Range(0, 3).Select(_ => Directory.CreateTempSubdirectory(prefix).FullName)];
        // The first folder gets no lock file, so nothing marks it as abandoned by an own process,
        // and it must stay.
        foreach (var folder in folders[1..])
        {
            Directory.CreateDirectory(Path.Combine(folder, ".open"));
            File.WriteAllText(Path.Combine(folder, ".open", "lock"), "");
        }
        // An administrator isn't stopped by permission bits, so the folder gets another owner
        // instead.
        if (Environment.IsPrivilegedProcess) System.Diagnostics.Process.Start("chown", ["65534", folders[2]]).WaitForExit();
        else if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(folders[2], UnixFileMode.UserRead | UnixFileMode.UserExecute);
        var own = FolderLock.TakeNew(prefix);
        Assert.Equal([true, false, !OperatingSystem.IsWindows(), true], folders.Append(own).Select(Directory.Exists));
        // Gives back the right to write, without which the cleanup below couldn't empty the
        // folder.
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(folders[2], UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        foreach (var folder in folders.Append(own).Where(Directory.Exists)) Directory.Delete(folder, true);
    }
}
