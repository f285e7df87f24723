namespace KalnMeta;

/// <summary>The stamina for campaign battles.</summary>
public interface IStaminaProgression : IAbstractStaminaProgression;

/// <summary>The battle tokens of the treasure beach.</summary>
public interface ITreasureBeachBattleTokenProgression : IAbstractStaminaProgression
{
    void UpdateConfig(TreasureBeachConfigDto treasureBeachConfigDto);
    bool SpendDefaultAmount();
}

/// <summary>The battle tokens of the waves mode.</summary>
public interface IWavesBattleTokenProgression : IAbstractStaminaProgression
{
    void UpdateConfig(GlobalValuesDTO globalValues);
    bool SpendDefaultAmount();
}

/// <summary>The attempts at the guild boss: battles, and bombs.</summary>
public interface IGuildBossBattleTokenProgression : IAbstractStaminaProgression
{
    void UpdateConfig(StaminaConfigDto staminaConfigDto);
    bool SpendDefaultAmount();
}
