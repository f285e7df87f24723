using KalnBattle;

namespace KalnMeta;

/// <summary>Advice after a lost battle.</summary>
public interface IDefeatTipsUtil
{
    List<DefeatTip> GetDefeatTips(CampaignAddress campaignAddress);
}

public class DefeatTip
{
    public string? Text;
    public string? Icon;
    /// <summary>Where the player can do something about it, if anywhere.</summary>
    public string? GoToLink;
}
