using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public sealed class NewPlayerTests : IDisposable
{
    private const int Patience = 100, LongestBattle = 30_000;
    private static readonly string[] _goOn = ["UI/BattleEndScreen_Continue", "UI/RewardPopup_Continue"];
    private const string Hero = "sarmaAlmoric";

    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-new").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>By taps alone; the computer leads the heroes in the battles.</summary>
    [Fact, Trait("Category", "Slow")]
    public void VictoriesMakeAHeroStrongerAndThatLasts()
    {
        // What the first battles give by chance decides which screens come up.
        KalnCore.Seeds.Repeat(1);
        string kept;
        using (var world = GameWorld.Open())
        {
            var errors = GameWorld.ListErrors(world);
            Begin(world);
            var first = Fight(world);
            Tap(world, "UI/BattleEndScreen_Next");
            Fight(world);
            Tap(world, "UI/BattleEndScreen_Next");
            Tap(world, "UI/Home_Battle");
            Tap(world, "UI/BattlePreviewPopup_Battle");
            Fight(world);
            Tap(world, "UI/BattleResult_Map");

            Tap(world, "UI/Tabs_Heroes");
            Tap(world, $"ButtonPortrait_{Hero}");
            Tap(world, "ButtonUpgrade_upgHpC001");
            PutIn(world);

            // The shards that the hero lacks lead to a battle that gives them, and from there back to the hero.
            Globals.Get().menuSystems.heroDetails.Get()!.ShowWhereToFindResourcePopup(ResourceCategory.Shards, Hero);
            Tap(world, "UI/WhereToFind_Go");
            Tap(world, "UI/BattlePreviewPopup_Battle");
            var fourth = Fight(world);
            Assert.True(fourth.Health > first.Health && fourth.Damage > first.Damage, $"{first} {fourth}");
            Tap(world, "UI/BattleEndScreen_Next");
            Assert.NotNull(Await(world, "ButtonUpgrade_upgHpC001"));
            Tap(world, "UI/Tabs_Home");
            kept = Describe();
            Assert.StartsWith("4 battles won", kept, StringComparison.Ordinal);
            Assert.Empty(errors);
        }
        using (var world = GameWorld.Open())
        {
            Begin(world);
            Assert.NotNull(Await(world, "UI/Tabs_Home"));
            Assert.Equal(kept, Describe());
        }
    }

    private void Begin(World world)
    {
        Title.Show(_folder);
        Tap(world, "UI/Title_Play");
    }

    /// <summary>What does not change with time.</summary>
    private static string Describe()
    {
        var player = Globals.Get().userProgression;
        var campaign = player.campaignProgressions.GetFunnelCampaign();
        var resources = new[] { ResourceType.gold, ResourceType.gems }.Select(it => $"{it} {player.resourceProgression.GetResourceAmount(it)}");
        var heroes = player.UnitProgression.GetUnlockedUnits().OrderBy(it => it.Id, StringComparer.Ordinal)
            .Select(it => $"{it.Id} level {it.GetXp().CurrentLevel} power {it.GetPower()} with {string.Join(' ', it.GetUpgrades().Where(upgrade => upgrade.Applied).Select(upgrade => upgrade.UpgradeId))}");
        var upgrades = player.UpgradeProgression.GetUpgrades().Select(it => $"{it.Id} {it.GetAmount()}").Order(StringComparer.Ordinal);
        return string.Join('\n', [$"{Enumerable.Range(0, 10).Sum(campaign.GetTimesWon)} battles won", .. resources, .. heroes, .. upgrades]);
    }

    /// <returns>What the hero has as the battle begins.</returns>
    private static (int Health, int Damage) Fight(World world)
    {
        Assert.NotNull(Await(world, "Pause"));
        // With more heroes than the first two, the player chooses who fights.
        if (Find("StartBattle") != null) Tap(world, "StartBattle");
        LetComputerPlay(world);
        var hero = SceneObject.FindAll<KalnMainView>()[0].GameViews.GetAllUnitViews().Single(it => it.IsFriend && it.UnitId == Hero);
        var stats = (hero.MaximumHealth, hero.Damage);
        for (var i = 0; i < LongestBattle && SceneObject.FindAll<BattleResultScreen>().Length == 0; i++) world.Step(1 / 15f);
        return stats;
    }

    /// <summary>All upgrades that the player has for the hero whose page is open.</summary>
    internal static void PutIn(World world)
    {
        while (true)
        {
            foreach (var button in (string[])["UI/ApplyUnitUpgradePopup_Apply", "UI/CraftableUpgrades_Button_Apply"])
                while (Find(button) != null) Tap(world, button);
            if (SceneObject.FindAll<KalnHeroDetailsScreen>().FirstOrDefault(it => !it.IsHidden())?.GetCurrentUnit() is not { } hero) return;
            if (hero.GetUpgrades().Find(it => !it.Applied && hero.CanUpgradeBeApplied(it.Index) == OperationRequirements.Ready) is not { UpgradeId: { } next }) return;
            Tap(world, $"ButtonUpgrade_{next}");
        }
    }

    internal static void Tap(World world, string button)
    {
        var found = Await(world, button);
        Assert.True(found != null, $"{button} never came, only {string.Join(", ", SceneObject.FindAll<Button>().Select(it => it.SceneObject.Name).Distinct().Where(it => Find(it) != null))}");
        EventRouter.TapAt(found.RectTransform.OnScreen().Center);
        Step(world, 2);
    }

    internal static void LetComputerPlay(World world) => Tap(world, "AutoPlayOff");

    /// <summary>Whatever is told before is read and closed.</summary>
    internal static Button? Await(World world, string button)
    {
        for (var i = 0; i < Patience; i++)
        {
            Beside.Wait(() => !Loader.IsLoading(), () => Step(world, 1));
            Step(world, 20);
            if (Find(button) is { } found) return found;
            // Which events run depends on the day.
            foreach (var news in SceneObject.FindAll<LiveEventInterstitialPopup>().Where(it => !it.IsHidden())) news.HandleOnCloseTapped();
            // A page may hand over what was won only after it has shown where it came from.
            if (_goOn.Select(Find).FirstOrDefault(it => it != null) is { } next) EventRouter.TapAt(next.RectTransform.OnScreen().Center);
        }
        return null;
    }

    /// <summary>Only where a finger reaches it. Where machines of war may come along, another button starts the battle.</summary>
    internal static Button? Find(string name) => SceneObject.FindAll<Button>().FirstOrDefault(it =>
        (it.SceneObject.Name == name || name == "StartBattle" && it.SceneObject.Name == "StartBattleWithMachine") && it.Interactable && EventRouter.RaycastAll(it.RectTransform.OnScreen().Center) is [var top, ..] && top.SceneObject.GetInParents<Button>() == it);

    private static void Step(World world, int frames)
    {
        for (var i = 0; i < frames; i++) world.Step(1 / 30f);
    }
}
