using KalnBattle;

namespace KalnMeta;

/// <summary>An event in which heroes hold out against waves.</summary>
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
        /// <summary>By enemy.</summary>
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
        /// <summary>Of each stack.</summary>
        public int statBoostPct;
        public List<ItemStat>? statBoostAffectedStats;
    }

    /// <summary>None before the first battle.</summary>
    public int? highScore;
    /// <summary>Owned stacks by name.</summary>
    public Dictionary<string, int>? boosts;
    public int reinforcementShield;
    public SurvivalConfigDto? survivalConfig;
}
