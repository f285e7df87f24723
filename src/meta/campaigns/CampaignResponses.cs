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
    /// <summary>The module with its rewards.</summary>
    public JRaw? rewards;
}

public class SelectMowEventUnitResponseDto;

public class StartMowEventRunResponseDto;
