using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>A tip for a lost battle: its text, its icon and the action that it proposes.</summary>
public sealed record DefeatTipDefinition(string? Text, string? Icon, DefeatTipAction Action, string Parameter);

/// <summary>The ids of the tips for one battle.</summary>
public sealed class CampaignDefeatTip
{
    public readonly List<string> tips = [];
}

public sealed class CampaignDefeatTips
{
    public readonly Dictionary<CampaignAddress, CampaignDefeatTip> LevelDefeatTips = [];
    public readonly Dictionary<string, DefeatTipDefinition> DefeatTips = [];
}

/// <summary>Reads from the configuration which tips belong to which battles. Faulty entries are logged and do not stop the others from being read.</summary>
public static class DefeatTipsParser
{
    private const int HighestSaneBattle = 99;

    public static CampaignDefeatTips ParseCampaignDefeatTips(DefeatTipsDto? config, IKalnLogger logger)
    {
        CampaignDefeatTips result = new();
        foreach (var (id, tip) in config?.defeatTipConfigs ?? [])
        {
            if (!TryParseName(tip.Action, out DefeatTipAction action)) logger.LogError("Invalid Defeat Tip Action " + tip.Action + " in Defeat Tip with Id " + id + ".");
            result.DefeatTips[id] = new(tip.Text, tip.Icon, action, tip.ActionParameter ?? "");
        }
        foreach (CampaignDefeatTipDto entry in config?.campaignDefeatTipConfigs ?? []) Add(entry, result, logger);
        return result;
    }

    /// <param name="campaignId">The id of the campaign. Unless the campaign is of type Standard, a space and the type follow.</param>
    /// <param name="battle">The number of the battle, from 1.</param>
    public static CampaignAddress CreateCampaignAddress(string campaignId, int battle)
    {
        string[] parts = campaignId.Split(' ');
        return CreateCampaignAddress(parts[0], parts.ElementAtOrDefault(1), battle);
    }

    internal static CampaignAddress CreateCampaignAddress(string campaignId, string? campaignType, int battle)
    {
        TryParseName(campaignType, out CampaignType type);
        int index = battle - 1;
        // Campaigns of events are not divided into parts.
        return CampaignAddress.Config.ContainsKey(type)
            ? new(index, type, campaignId)
            : new(type, campaignId, CampaignAddress.GetUniqueCampaignId(type, campaignId), index, index, 0, isBossLevel: false);
    }

    private static void Add(CampaignDefeatTipDto entry, CampaignDefeatTips result, IKalnLogger logger)
    {
        string campaign = entry.CampaignId ?? "";
        if (string.IsNullOrEmpty(entry.DefeatTip1)) logger.LogError("Missing Tip for Campaign " + campaign + " " + entry.Battle);
        CampaignDefeatTip tip = new();
        tip.tips.Add(entry.DefeatTip1 ?? "");
        tip.tips.AddRange(new[] { entry.DefeatTip2, entry.DefeatTip3 }.OfType<string>().Where(id => id.Length > 0));
        foreach (string id in tip.tips)
        {
            if (id.Length > 0 && (result.DefeatTips.ContainsKey(id) || result.DefeatTips.ContainsKey(id + "_1"))) continue;
            logger.LogError("Invalid TipId " + id + " for Campaign " + campaign + " " + entry.Battle);
        }

        if (string.IsNullOrEmpty(entry.Battle))
        {
            logger.LogError("Battles field is empty in Defeat Tips for campaign " + campaign);
            return;
        }
        string[] range = entry.Battle.Split('-');
        string suffix = range.Length > 1 ? " " + entry.Battle : "";
        int first = ParseBattle(range[0]), last = range.Length > 1 ? ParseBattle(range[1]) : first;
        for (int battle = first; battle <= last; battle++)
        {
            if (battle > HighestSaneBattle)
            {
                logger.LogError("Sanity check failed, defeat tip for {0} battle {1}. Check that the format for the battle is correct in the config.", campaign, battle);
            }
            result.LevelDefeatTips[CreateCampaignAddress(campaign, battle)] = tip;
        }

        int ParseBattle(string text)
        {
            if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int battle)) return battle;
            logger.LogError("Failed to parse number " + text + " in Defeat Tips for campaign " + campaign + suffix);
            return 0;
        }
    }

    /// <summary>Reads the name of an enum member. The member's number is refused, which Enum.TryParse would accept.</summary>
    private static bool TryParseName<T>(string? name, out T value) where T : struct, Enum
    {
        if (Enum.TryParse(name, out value) && value.ToString() == name) return true;
        value = default;
        return false;
    }
}
