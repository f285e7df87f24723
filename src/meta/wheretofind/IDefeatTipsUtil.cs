using KalnBattle;

namespace KalnMeta;

/// <summary>Chooses the tips that are shown after a lost battle.</summary>
public interface IDefeatTipsUtil
{
    List<DefeatTip> GetDefeatTips(CampaignAddress campaignAddress);
}

public class DefeatTip
{
    public string? Text;
    public string? Icon;
    /// <summary>The link to the place where the player can follow the tip; empty for a tip that is only to be read.</summary>
    public string? GoToLink;
}
