using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>What a tip says, and what the player can do about it.</summary>
public sealed record DefeatTipDefinition(string? Text, string? Icon, DefeatTipAction Action, string Parameter);

/// <summary>The tips of a battle, by their ids.</summary>
public sealed class CampaignDefeatTip
{
    public readonly List<string> tips = [];
}

public sealed class CampaignDefeatTips
{
    public readonly Dictionary<CampaignAddress, CampaignDefeatTip> LevelDefeatTips = [];
    public readonly Dictionary<string, DefeatTipDefinition> DefeatTips = [];
}

/// <summary>Reads which tips belong to which battles. Faults are logged, and the rest counts.</summary>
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

    /// <param name="campaignId">With its type, unless that is the standard one.</param>
    /// <param name="battle">From 1.</param>
    public static CampaignAddress CreateCampaignAddress(string campaignId, int battle)
    {
        string[] parts = campaignId.Split(' ');
        return CreateCampaignAddress(parts[0], parts.ElementAtOrDefault(1), battle);
    }

    internal static CampaignAddress CreateCampaignAddress(string campaignId, string? campaignType, int battle)
    {
        TryParseName(campaignType, out CampaignType type);
        int index = battle - 1;
        // Campaigns of events have no parts.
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

    /// <summary>Numbers are no names.</summary>
    private static bool TryParseName<T>(string? name, out T value) where T : struct, Enum
    {
        if (Enum.TryParse(name, out value) && value.ToString() == name) return true;
        value = default;
        return false;
    }
}
