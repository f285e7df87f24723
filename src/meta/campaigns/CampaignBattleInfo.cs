using KalnBattle;

namespace KalnMeta;

/// <summary>What the player may know of a battle of a campaign before it begins.</summary>
public class CampaignBattleInfo
{
    /// <summary>The number of stars from which on a battle no longer demands certain heroes.</summary>
    private const int StarsWithoutRequiredUnits = 3;

    /// <summary>The power of all enemies with the boss.</summary>
    public int EnemyPower;
    /// <summary>The enemies without the boss.</summary>
    public List<IUnitModel> Enemies = [];
    public IUnitModel? Boss;
    public List<IUnitModel> Allies = [];
    /// <summary>The difficulty from 0, easy, to 3.</summary>
    public int DifficultyIndex;
    public int MaxAmountOfUnitsToBring;
    /// <summary>The number of units that the player has and may deploy.</summary>
    public int DeployableUnitAmount;
    public CampaignConfigDto? Battle;

    /// <param name="eligiblePlayerUnits">The heroes whose power is compared; null for the strongest that are allowed.</param>
    public static CampaignBattleInfo GetBattleInfo(
        CampaignConfigDto campaignBattle, int starsOfLocation, IUnitProgression unitProgression, GlobalValuesDTO globalValuesConfig,
        CampaignUnlockConditions? unlockConditionsConfig, List<IUnitModel>? eligiblePlayerUnits)
    {
        int enemyPower = GetEnemyPower(campaignBattle, unitProgression);
        return new()
        {
            Battle = campaignBattle, EnemyPower = enemyPower, MaxAmountOfUnitsToBring = GetAmountOfUnitsToBring(campaignBattle, globalValuesConfig),
            Enemies = [.. campaignBattle.GetAllEnemies(TeamId.Team1_Default).Select(unitProgression.GetNpcUnit)],
            Allies = [.. campaignBattle.GetAllAllies(TeamId.Team1_Default).Select(unitProgression.GetNpcUnit)],
            Boss = campaignBattle.GetBoss() is { } boss ? unitProgression.GetNpcUnit(boss.Unit) : null,
            DifficultyIndex = GetDifficultyIndex(
                campaignBattle, enemyPower, unitProgression, globalValuesConfig, starsOfLocation, unlockConditionsConfig, eligiblePlayerUnits),
            DeployableUnitAmount = GetDeployableUnits((campaignBattle, starsOfLocation), unlockConditionsConfig, eligiblePlayerUnits).Count(unit => unit.Unlocked),
        };
    }

    public static int GetEnemyPower(CampaignConfigDto campaignBattle, IUnitProgression unitProgression)
    {
        IEnumerable<string> enemies = campaignBattle.GetAllEnemies(TeamId.Team1_Default);
        if (campaignBattle.GetBoss() is { } boss) enemies = enemies.Append(boss.Unit);
        return enemies.Sum(enemy => unitProgression.GetNpcUnit(enemy).GetPower());
    }

    /// <inheritdoc cref="GetBattleInfo"/>
    public static int GetDifficultyIndex(
        CampaignConfigDto campaignBattle, int enemyPower, IUnitProgression unitProgression, GlobalValuesDTO globalValuesConfig, int starsOfLocation,
        CampaignUnlockConditions? unlockConditionsConfig, List<IUnitModel>? eligiblePlayerUnits)
    {
        int scaled = (int)((long)enemyPower * campaignBattle.difficultyMultiplier / 100);
        if (eligiblePlayerUnits != null) return unitProgression.GetDifficultyIndexForPower(scaled, eligiblePlayerUnits.Sum(unit => unit.GetPower()));
        return unitProgression.GetDifficultyIndex(
            scaled, GetAmountOfUnitsToBring(campaignBattle, globalValuesConfig),
            GetBattleRestrictions(campaignBattle, starsOfLocation, unlockConditionsConfig, unitProgression).IsUnitAllowed);
    }

    public static CampaignBattleRestrictions GetBattleRestrictions(
        CampaignConfigDto campaignBattle, int starsOfLocation, CampaignUnlockConditions? unlockConditionsConfig, IUnitProgression unitProgression) =>
        GetBattleRestrictions(unlockConditionsConfig?.requiredUnits?.allowedFactions, GetRequiredUnits(campaignBattle, starsOfLocation), unitProgression);

    /// <summary>The factions and heroes that a battle demands. Factions that the player has not unlocked are left out.</summary>
    public static CampaignBattleRestrictions GetBattleRestrictions(List<string>? requiredFactions, List<string>? requiredUnits, IUnitProgression unitProgression) =>
        new() { RequiredFactions = requiredFactions?.FindAll(unitProgression.IsFactionUnlocked), RequiredUnits = requiredUnits };

    public static int GetAmountOfUnitsToBring(CampaignConfigDto campaignBattle, GlobalValuesDTO globalValuesConfig) =>
        Math.Min(campaignBattle.spawnpoints, globalValuesConfig.maxUnitsPossibleForBattle);

    /// <summary>The heroes whom the battle demands, and then those whose factions the campaign is for.</summary>
    /// <param name="campaignBattleData">The battle with its stars; null to ask about the campaign in general.</param>
    public static List<CampaignUnit> GetDeployableUnits(
        (CampaignConfigDto Battle, int Stars)? campaignBattleData, CampaignUnlockConditions? unlockConditionsConfig, IEnumerable<IUnitModel>? eligiblePlayerUnits)
    {
        CampaignUnitConditions? conditions = unlockConditionsConfig?.requiredUnits;
        List<string>? required = campaignBattleData is var (battle, stars) ? GetRequiredUnits(battle, stars) : conditions?.unlockedUnitIds;
        // A battle that names no factions is open to all heroes.
        bool isOpenToAll = campaignBattleData != null && conditions?.allowedFactions is not { Count: > 0 };
        List<CampaignUnit> units = [];
        foreach (IUnitModel hero in eligiblePlayerUnits ?? [])
        {
            bool isRequired = required?.Contains(hero.Id) == true;
            bool isAllowed = isRequired || isOpenToAll || conditions?.allowedFactions.Contains(hero.GetProperties().FactionId ?? "") == true;
            if (!isAllowed || units.Exists(unit => unit.Id == hero.Id)) continue;
            units.Insert(isRequired ? units.Count(unit => unit.Required) : units.Count, new() { Id = hero.Id, Required = isRequired, Unlocked = hero.IsUnlocked() });
        }
        return units;
    }

    private static List<string>? GetRequiredUnits(CampaignConfigDto battle, int stars) => stars < StarsWithoutRequiredUnits ? battle.requiredUnits : null;
}
