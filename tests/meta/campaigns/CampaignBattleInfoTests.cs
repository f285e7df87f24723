/*
 * Checks what a campaign battle reports before it starts: its enemies and allies, their power, the
 * heroes the player may bring and the restrictions on them. The single theory feeds one battle
 * with fake units to GetBattleInfo, GetDeployableUnits and GetBattleRestrictions. It runs with two
 * stars and with three, so all three answers have to agree on when the guest is still required.
 */
using KalnBattle;

namespace KalnMeta.Tests;

public class CampaignBattleInfoTests
{
    private static IUnitModel Unit(string id, string faction, int power, bool isUnlocked = true) => Fake<IUnitModel>.New()
        .On("get_Id", _ => id).On(nameof(IUnitModel.GetPower), _ => power).On(nameof(IUnitModel.GetLockedType), _ => isUnlocked ? UnitLockedType.Unlocked : UnitLockedType.Locked)
        .On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = faction }).Object;

    [Theory]
    [InlineData(2, "guest:True,red1:False,red2:False", 2)]
    [InlineData(3, "red1:False,red2:False", 1)]
    public void ABattleAsksForItsHeroesUntilItHasAllStars(int stars, string deployable, int unlocked)
    {
        CampaignConfigDto battle = new()
        {
            units = [["", "ally"], ["npc:5", "boss:9", "", "npc:6"]], playerTeams = [TeamId.Team1_Default, TeamId.Team2_DefaultEnemy], boss = "boss", spawnpoints = 5,
            difficultyMultiplier = 150, requiredUnits = ["guest"],
        };
        int ratedPower = 0;
        // The boss has 801 power and both other enemies 100, which makes 1001. The multiplier of
        // 150 percent gives 1501.5, and the captured ratedPower shows that 1501 is what gets
        // rated.
        var units = Fake<IUnitProgression>.New().On(nameof(IUnitProgression.GetNpcUnit), arguments => Unit((string)arguments[0]!, "", (string)arguments[0]! == "boss:9" ? 801 : 100))
            .On(nameof(IUnitProgression.IsFactionUnlocked), arguments => (string)arguments[0]! == "red")
            .On(nameof(IUnitProgression.GetDifficultyIndexForPower), arguments => ratedPower = (int)arguments[0]!);
        CampaignUnlockConditions conditions = new() { requiredUnits = new() { allowedFactions = ["red", "green"] } };
        // The second red1 must not be listed twice. red2 is deployable but locked, so it is left
        // out of the amount. guest is blue and gets in as a required unit alone.
        List<IUnitModel> heroes = [Unit("red1", "red", 1), Unit("blue", "blue", 1), Unit("guest", "blue", 1), Unit("red2", "red", 1, isUnlocked: false), Unit("red1", "red", 1)];

        CampaignBattleInfo info = CampaignBattleInfo.GetBattleInfo(battle, stars, units.Object, new() { maxUnitsPossibleForBattle = 4 }, conditions, heroes);

        Assert.Equal((2, 1, "boss:9", 1001, 1501, 4), (info.Enemies.Count, info.Allies.Count, info.Boss!.Id, info.EnemyPower, ratedPower, info.MaxAmountOfUnitsToBring));
        Assert.Equal(deployable, string.Join(",", CampaignBattleInfo.GetDeployableUnits((battle, stars), conditions, heroes).Select(unit => $"{unit.Id}:{unit.Required}")));
        Assert.Equal(unlocked, info.DeployableUnitAmount);
        CampaignBattleRestrictions restrictions = CampaignBattleInfo.GetBattleRestrictions(battle, stars, conditions, units.Object);
        Assert.Equal((stars < 3, "red"), (restrictions.HasRequiredUnits(), restrictions.RequiredFactions!.Single()));
        Assert.Equal((stars < 3, false, true), (restrictions.IsUnitAllowed(heroes[2]), restrictions.IsUnitAllowed(heroes[1]), restrictions.IsUnitAllowed(heroes[0])));
    }
}
