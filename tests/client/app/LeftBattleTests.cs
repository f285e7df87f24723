/*
 * Checks that a battle which was begun but never finished still has its consequences when the game
 * is opened again. Each test plays up to the battle, saves with Keep and opens a second
 * LocalPlayer on the same folder. Nothing reports an end of the battle, so what is found
 * afterwards comes from the saved state.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>Ending the game undoes no battle.</summary>
public sealed class LeftBattleTests : IDisposable
{
    private const int Tier = 1, Left = 7, Ammo = 2;

    private readonly GameContent _content = GameContent.Load(Path.GetDirectoryName(Engine.ContentFolder.Of("game"))!);
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-left").FullName;

    public void Dispose()
    {
        Directory.Delete(_folder, true);
        // The shift of time is static and would otherwise reach other tests.
        TimeManager.SetTimeTravel(0, null);
    }

    /// <summary>In the season in which it began, whenever the player comes back.</summary>
    /// <param name="isOlder">The game that kept it wrote losses above 0.</param>
    [Theory, InlineData(0, false), InlineData(7, false), InlineData(0, true)]
    public void ADuelThatIsLeftIsLost(int days, bool isOlder)
    {
        var player = Open();
        MadeUpPlayer.WinBattles(player, 45);
        Refresh(player);
        var arena = player.Progression.pvpProgression;
        // Both are read before the duel, as the rating expected later is reckoned from them.
        var (opponent, rating) = (arena.GetLatestOpponents()![0], arena.GetActualRating());
        arena.LoadPvpBattle(opponent.encounterId, 0, 0, _ => { });
        player.Services.Settle();
        // The shift is set before Keep, so the next start already takes place that many days
        // later.
        player.Data.debug.SetTimeTravel((long)TimeSpan.FromDays(days).TotalSeconds, null);
        player.Keep();
        var kept = Path.Combine(_folder, "localbackend.json");
        Assert.True(SavedDataDigest.Check(File.ReadAllText(kept), out var known));
        // Taking out the minus turns a loss of -12 into 12, as the older game wrote it. The digest
        // covers the text, so it has to be made anew for the changed one.
        if (isOlder) File.WriteAllText(kept, SavedDataDigest.Add(known.Replace("atingLoss\":-", "atingLoss\":", StringComparison.Ordinal)));

        player = Open();
        Refresh(player);
        arena = player.Progression.pvpProgression;
        // ratingLoss is below 0 here, so adding it lowers the rating. The older save must lead to
        // the same result in spite of its sign.
        Assert.Equal((new(GameMode.PvP, HasBegun: false), rating + opponent.ratingLoss), (player.Progression.BattleReconciliationProgression.LeftBattle, arena.GetActualRating()));
        // After 7 days the season of the duel is over and its end is waiting, yet the loss has
        // still been counted.
        Assert.Equal(days > 0, arena.GetPendingSeasonEnd() != null);
    }

    [Fact]
    public void WoundsOfARunStayAndWhatWasFiredIsGone()
    {
        var player = Open();
        MadeUpPlayer.WinBattles(player, 45);
        MadeUpPlayer.BeginLiveEvent(player, "machines");
        player.Services.Settle();
        var machines = player.Progression.MachinesOfWarEventProgression;
        machines.SelectUnit(machines.GetSelectableUnits()[0].unitId!, null);
        player.Services.Settle();
        machines.StartRun(Tier, null);
        player.Services.Settle();
        player.Progression.resourceProgression.AddResourceLocally(ResourceType.machinesOfWarAmmo, Ammo);
        // Read after the ammo was added and before any is spent, so exactly 2 less must be left at
        // the end.
        var (hero, ammo) = (machines.GetAvailableUnits(Tier, null)[0].UnitModel.Id, player.Progression.resourceProgression.GetResourceAmount(ResourceType.machinesOfWarAmmo));
        TempBattleData battle = new();
        battle.GenerateNewBattleId();
        machines.StartBattle(0, battle);
        // Health and shots are reported while the battle runs. These reports are all that the next
        // start can go by.
        player.Progression.BattleReconciliationProgression.UpdatePlayerUnitsHealth(new() { [$"{hero}:30"] = Left }, new() { [$"{hero}:30"] = 1 });
        player.Progression.BattleReconciliationProgression.SpendMunitions(Ammo);
        player.Keep();

        player = Open();
        var now = player.Progression.MachinesOfWarEventProgression.GetAvailableUnits(Tier, null).Find(it => it.UnitModel.Id == hero)!;
        Assert.Equal((Left, ammo - Ammo), (now.RemainingHealth, player.Progression.resourceProgression.GetResourceAmount(ResourceType.machinesOfWarAmmo)));
    }

    private LocalPlayer Open() => new(_content, _folder);

    private static void Refresh(LocalPlayer player)
    {
        // Settled before and after, so that earlier requests are done when the refresh begins and
        // its answer is there when the caller reads the arena.
        player.Services.Settle();
        _ = player.Progression.pvpProgression.RefreshPvpDataAsync();
        player.Services.Settle();
    }
}
