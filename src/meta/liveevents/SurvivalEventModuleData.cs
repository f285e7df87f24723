using KalnBattle;

namespace KalnMeta;

/// <summary>The data of an event with survival battles, in which heroes hold out against waves.</summary>
public class SurvivalEventModuleData : LiveEventProgressionDataModule
{
    public class SurvivalConfigDto
    {
        public string? featuredHeroId;
        public string? avatarId;
        public Dictionary<Rarity, Dictionary<ItemStat, int>>? featuredHeroStatOverrides;
        public string? battleTutorialId;
        public string? postBattleTutorialId;
        public List<string>? battleTutorialRandomIds;
        public string? battleSetId;
        public Rarity startRarity;
        public int pctOfMaxScoreToShowIfNoHighScore;
        public int scorePerTurnSkipped;
        /// <summary>The points for each kind of enemy.</summary>
        public Dictionary<string, int>? scorePerKill;
        public Dictionary<Rarity, string>? rarityCapMilestones;
        public string? bronzeMedalReward;
        public string? silverMedalReward;
        public string? goldMedalReward;
        public string? platinumMedalReward;
        public int bronzeMedalWave;
        public int silverMedalWave;
        public int goldMedalWave;
        public int platinumMedalWave;
        /// <summary>The increase for each owned boost, in percent.</summary>
        public int statBoostPct;
        public List<ItemStat>? statBoostAffectedStats;
    }

    /// <summary>The best score; null before the first battle.</summary>
    public int? highScore;
    /// <summary>The number of owned boosts, by name.</summary>
    public Dictionary<string, int>? boosts;
    public int reinforcementShield;
    public SurvivalConfigDto? survivalConfig;
}
