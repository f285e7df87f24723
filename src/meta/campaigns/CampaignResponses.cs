using Newtonsoft.Json.Linq;

namespace KalnMeta;

public class RaidCampaignLocationResponseDto
{
    public List<Reward>? rewards;
}

/// <summary>The battle tokens as the server has them.</summary>
public class StartWavesLocationResponseDto
{
    public EnergyPlayerStateDto? stamina;
}

/// <summary>The campaign that the player has chosen.</summary>
public class SelectCampaignEventResponseDto
{
    public SelectedCampaignEventDataDto? selectedCampaign;
    /// <summary>The event's module with its rewards, as JSON.</summary>
    public JRaw? rewards;
}

/// <summary>The tiers of a machine of war, which come in one of two forms.</summary>
public class SelectMowEventUnitResponseDto
{
    public List<MowTierBattlesConfigDto>? battleConfigForSelectedMow;
    public List<MowTierBattlesConfigV2Dto>? battleConfigForSelectedMowV2;
}

public class StartMowEventRunResponseDto
{
    public List<BattleLevelProgressDto>? levels;
    public List<int>? claimedTieredRewards;
    public List<UnitStateDto>? units;
}

public class CheatRecalculateMachinesOfWarEventEnemiesResponseDto;
