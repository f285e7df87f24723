/*
 * Tests how KeptPlayers stores players under names and exchanges them with the one in the game's
 * folder. Opening a new LocalPlayer on the same folder plays the part of the next start of the
 * game. Players are told apart by NextBattle, which is one more than the battles won: after
 * WinBattles with 2 it is 3, and a further call with 4 makes it 5, as that number is a total and
 * not an addition.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class KeptPlayersTests : IDisposable
{
    private static readonly GameContent _content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);

    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-players").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    [Fact]
    public void TheNextStartGoesOnWithWhoeverWasChosenAndTheOtherOneIsKept()
    {
        KeptPlayers kept = new(_folder);
        LocalPlayer player = new(_content, _folder);
        MadeUpPlayer.WinBattles(player, 2);
        // The name is cut down to "Early", as the names below show, so it can't lead out of the
        // folder of kept players.
        kept.Keep(player, "../Early");
        MadeUpPlayer.WinBattles(player, 4);

        kept.Choose(player, "../Early");
        // What a game writes as it closes
        player.Keep();
        player = new(_content, _folder);
        Assert.Equal(3, player.NextBattle);
        Assert.Equal(["Early", KeptPlayers.Former], kept.Names);

        // The one at 5 comes back and the one at 3 is left under the name Former, which is why the
        // same call once more leads to 3 again.
        kept.Choose(player, KeptPlayers.Former);
        Assert.Equal(5, new LocalPlayer(_content, _folder).NextBattle);
        kept.Choose(player, KeptPlayers.Former);
        Assert.Equal(3, new LocalPlayer(_content, _folder).NextBattle);
        // Nobody is taken twice.
        player = new(_content, _folder);
        Assert.Equal(3, player.NextBattle);

        // Nobody takes the place of another one.
        MadeUpPlayer.WinBattles(player, 4);
        // "Early" is already there with 3, so this one at 5 becomes "Early 2", and the one who
        // leaves in the next line gets "Former" with a 2 for the same reason. The older Former
        // must still be at 3 afterwards.
        kept.Keep(player, "Early");
        kept.Choose(player, "Early");
        player = new(_content, _folder);
        Assert.Equal(["Early", "Early 2", KeptPlayers.Former, KeptPlayers.Former + " 2"], kept.Names);
        kept.Choose(player, KeptPlayers.Former);
        Assert.Equal(3, new LocalPlayer(_content, _folder).NextBattle);
    }

    [Fact]
    public void NobodyTakesThePlaceOfAPlayerWhoCannotBeKept()
    {
        KeptPlayers kept = new(_folder);
        LocalPlayer player = new(_content, _folder);
        kept.Keep(player, "Early");
        MadeUpPlayer.WinBattles(player, 3);
        var blocked = Path.Combine(_folder, "leaving-player");
        // A file under this name stands in the way of the exchange. Choose has to fail while the
        // current player is still in place, so the next start finds the three battles won.
        File.WriteAllText(blocked, "");
        Assert.ThrowsAny<IOException>(() => kept.Choose(player, "Early"));
        Assert.Equal(4, new LocalPlayer(_content, _folder).NextBattle);
    }

    /// <summary>The disk is full from one of all these moments on, or the game ends there. Whoever was chosen may come at the next start or not, but nobody is lost, and nobody comes twice.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void NobodyIsLostWhenAChangeIsInterrupted(bool isDiskFull)
    {
        // Each round lets one more change through before the interruption: moment 0 stops at the
        // first, moment 2 at the third. The loop ends after the first round that runs through
        // without being stopped, so it needs no count of the changes.
        for (var (moment, isReached) = (0, true); isReached; moment++)
        {
            var folder = Path.Combine(_folder, $"{moment}");
            KeptPlayers kept = new(folder);
            LocalPlayer player = new(_content, folder);
            MadeUpPlayer.WinBattles(player, 2);
            kept.Keep(player, KeptPlayers.Former);
            MadeUpPlayer.WinBattles(player, 4);
            var (left, seen) = (moment, Path.Combine(_folder, "seen"));
            isReached = false;
            AtomicFile.Changing = () =>
            {
                // Once used up, left stays at 0 or below, so on a full disk every later change
                // fails too.
                if (left-- > 0) return;
                isReached = true;
                if (isDiskFull) throw new IOException("The disk is full.", 28);
                // A game that ends here is imitated by a copy of the folder as it is at this
                // moment. Only the first copy counts, since the code itself runs on.
                if (!Directory.Exists(seen)) Copy(folder, seen);
            };
            try
            {
                kept.Choose(player, KeptPlayers.Former);
                // The next start is part of what may be interrupted, so it belongs inside the try.
                // The hook is static and must be gone before the players are opened for the check.
                _ = new LocalPlayer(_content, folder);
            }
            catch (IOException) { Assert.True(isDiskFull); }
            finally { AtomicFile.Changing = null; }
            if (Directory.Exists(seen))
            {
                // What was done after the imagined end is thrown away, and the copy takes the
                // place of the folder.
                Directory.Delete(folder, true);
                Directory.Move(seen, folder);
            }
            List<int> all = [new LocalPlayer(_content, folder).NextBattle];
            foreach (var name in kept.Names.ToList())
            {
                // Each kept player is opened in a copy, so that the check doesn't change what is
                // kept.
                Copy(Path.Combine(folder, "players", name), seen);
                all.Add(new LocalPlayer(_content, seen).NextBattle);
                Directory.Delete(seen, true);
            }
            // One player lost would give "3" or "5", one who came twice "3 3 5". The moment is
            // compared only to show up in a failure.
            Assert.Equal((moment, "3 5"), (moment, string.Join(' ', all.Order())));
        }
    }

    private static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        // Folders come first, as File.Copy creates none.
        foreach (var folder in Directory.GetDirectories(from, "*", SearchOption.AllDirectories)) Directory.CreateDirectory(Path.Combine(to, Path.GetRelativePath(from, folder)));
        // Nobody else can read the lock of a running game.
        foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories).Where(it => Path.GetFileName(it) != "lock")) File.Copy(file, Path.Combine(to, Path.GetRelativePath(from, file)));
    }

    [Fact]
    public void TheStateOfAReportIsEnough()
    {
        KeptPlayers kept = new(_folder);
        LocalPlayer reporter = new(_content, folder: null), player = new(_content, _folder);
        MadeUpPlayer.WinBattles(reporter, 3);
        kept.Add("Reporter", reporter.GetState());
        kept.Choose(player, "Reporter");
        // A chosen player doesn't depend on the stored ones.
        Directory.Delete(Path.Combine(_folder, "players"), true);
        player = new(_content, _folder);
        Assert.Equal((4, null), (player.NextBattle, player.Recovery));
        // The power score shows that more than the number of the battle came along with the state.
        Assert.Equal(reporter.Progression.playerProgression.GetCurrentPowerScore(), player.Progression.playerProgression.GetCurrentPowerScore());
    }
}
