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

public class SelectCampaignEventResponseDto;

public class SelectMowEventUnitResponseDto;

public class StartMowEventRunResponseDto;
