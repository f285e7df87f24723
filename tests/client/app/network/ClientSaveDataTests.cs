/*
 * Checks that an account kept by ClientSaveData outlives damage to its file and a time in which
 * another holder locks it. Register makes an account in a temporary folder of the test's own, the
 * test spoils or locks the file, and Start builds another ClientSaveData on the same folder as the
 * next launch would. What counts is that the user id and the secret are still the first ones.
 */
using System.Text;
using KalnCore;

namespace KalnClient.Tests;

/// <summary>Nobody but this file knows who plays here.</summary>
public sealed class ClientSaveDataTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-who").FullName;

    /// <summary>
    /// Hides System.IO.File inside this class, hence the full names below. Single throws when no
    /// file matches, so tests take the path before they delete anything.
    /// </summary>
    private string File => Directory.GetFiles(_folder, "userdata_*.json").Single();

    public void Dispose() => Directory.Delete(_folder, true);

    private ClientSaveData Start() => new(EnvironmentData.For("game.example.org"), _folder);

    private string Register()
    {
        var account = Start();
        account.GetUserData().userId = "user-1";
        account.Save();
        return account.GetUserData().clientSecret;
    }

    [Theory, InlineData("cut"), InlineData("bit"), InlineData("empty"), InlineData("zeros"), InlineData("missing"), InlineData("other"), InlineData("link"), InlineData("pipe")]
    public void DamageEndsNoAccount(string kind)
    {
        var (secret, file) = (Register(), File);
        var good = System.IO.File.ReadAllBytes(file);
        var bad = kind switch { "cut" => good[..(good.Length / 2)], "empty" => [], "zeros" => new byte[good.Length], "other" => "{\"userId\":\"\"}"u8.ToArray(), _ => (byte[])good.Clone() };
        // Twenty bytes on is past the 12 letters of the name and the punctuation behind it. The
        // length stays the same, so only the content gives the damage away.
        if (kind == "bit") bad[good.AsSpan().IndexOf("clientSecret"u8) + 20] ^= 1;
        var isGone = kind is "missing" or "link" or "pipe";
        if (isGone) System.IO.File.Delete(file);
        else System.IO.File.WriteAllBytes(file, bad);
        if (OperatingSystem.IsWindows() && kind == "pipe") return;
        if (kind == "link") System.IO.File.CreateSymbolicLink(file, Path.Combine(_folder, "nowhere", "x"));
        // Opening a pipe that nobody writes to blocks the reader, so a start that simply opened
        // the file would hang here.
        if (kind == "pipe") System.Diagnostics.Process.Start("mkfifo", [file]).WaitForExit();
        var account = Start();
        Assert.Equal(("user-1", secret), (account.GetUserData().userId, account.GetUserData().clientSecret));
        // Later damage costs nothing either, whichever file it hits.
        foreach (var ending in new[] { ".copy", "", ".copy" })
        {
            // Each start has to restore the file deleted before it. If the first one left ".copy"
            // missing, deleting the main file next would lose the account.
            System.IO.File.Delete(file + ending);
            Assert.Equal(secret, Start().GetUserData().clientSecret);
        }

        // What the file said is kept for whoever can still read it, and for nobody else.
        account.Save();
        if (isGone) return;
        Assert.Equal(Encoding.UTF8.GetString(bad), System.IO.File.ReadAllText(file + ".corrupt"));
        if (OperatingSystem.IsWindows()) return;
        // GetUnixFileMode is not supported on Windows, hence the return above. The copy and the
        // corrupt file are checked as well.
        foreach (var name in Directory.GetFiles(_folder)) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, System.IO.File.GetUnixFileMode(name));
    }

    [Fact]
    public void AFileThatSomebodyHoldsIsWaitedFor()
    {
        var (secret, file) = (Register(), File);
        var account = Start();
        using (new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.None))
        {
            Assert.True(account.IsHeld);
            account.Save();
        }
        var saved = "";
        // Subscribed only after Save was called and the file released, so hearing "user-1" shows
        // that the saving was put off and then made up for.
        account.onUserDataSaved += id => saved = id;
        Beside.Wait(() => !account.IsHeld, () => { });
        Assert.Equal(("user-1", secret, "user-1"), (account.GetUserData().userId, account.GetUserData().clientSecret, saved));
    }
}
