using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Pictures of players, and the decorations of their profiles
public static partial class KalnLocalization
{
    /// <summary>When a source of rewards is, in the names of terms.</summary>
    private static string SourceName(AvatarRewardSourceStatus status) => status switch
    {
        AvatarRewardSourceStatus.Past => "previous", AvatarRewardSourceStatus.Future => "upcoming", _ => "active",
    };

    public static partial class Ui
    {
        /// <param name="unitId">Whom a premium picture shows.</param>
        public static string AvatarNameTerm(string avatarId, string? unitId) =>
            !string.IsNullOrEmpty(unitId) ? "Avatars/avatar_premium_Name"
            : HasValidTranslation($"Avatars/avatar_{avatarId}_Name") ? $"Avatars/avatar_{avatarId}_Name" : "UI/PlayerProfilePopup_Portrait_Tooltip_Title";

        public static void AvatarTitle(Localize title, string avatarId, string? unitId, bool isPremium)
        {
            // Some pictures show nobody.
            if (!string.IsNullOrEmpty(unitId)) title.SetParameter("UNIT_NAME", Units.UnitShortNameTerm(unitId));
            title.Show(isPremium ? "Avatars/avatar_premium_Name" : HasValidTranslation($"Avatars/avatar_{avatarId}_Name") ? $"Avatars/avatar_{avatarId}_Name" : "Avatars/avatar_Name");
        }

        /// <summary>How the player gets, or got, a picture.</summary>
        public static void AvatarDescription(Localize description, AvatarConfigDto avatar, bool isUnlocked)
        {
            if (avatar.condition == PlayerProgression.CONDITION_HAS_UNIT)
            {
                description.Show($"UI/PlayerProfilePopup_ChooseAvatar_{(isUnlocked ? "Unlocked" : "Locked")}_Tooltip_ByUnit", ("UNIT_NAME", Units.UnitShortNameTerm(avatar.value ?? "")));
                return;
            }
            if (avatar.condition != PlayerProgression.CONDITION_REWARDED) return;
            var status = SourceName(avatar.GetAvatarSourceStatus());
            description.SetTermWithFallback(
                $"UI/PlayerProfilePopup_ChooseAvatar_Locked_Tooltip_BySource_{status}_{avatar.source}",
                $"Avatars/PlayerProfilePopup_ChooseAvatar_Locked_Tooltip_{avatar.avatarId[..^3]}_{status}", "UI/LootLocation_RequisitionNotDroppedFlyout");
        }

        public static void PlayerProfileAssetTitle(Localize title, PlayerProfileAssetConfigDto asset) => title.Show(asset.locaName ?? "", Parameters(asset));

        /// <summary>How the player gets, or got, a decoration. What was to be had for a time only tells whether it still is.</summary>
        public static void PlayerProfileAssetDescription(Localize description, PlayerProfileAssetConfigDto asset, bool isUnlocked)
        {
            var term = asset.locaUnlockInfo ?? "";
            if (asset is { source: { } source, sourceStartDate: not null, sourceEndDate: not null })
            {
                var status = asset.GetSourceStatus();
                if (isUnlocked && status != AvatarRewardSourceStatus.Current) status = AvatarRewardSourceStatus.Past;
                term = $"PlayerProfile/{asset.type.ToString().ToLowerInvariant()}_source_{source}_{SourceName(status)}";
            }
            description.Show(term, Parameters(asset));
        }

        /// <summary>What its texts tell of a decoration. Values are terms where they can be, so that they follow the language.</summary>
        internal static (string Name, object? Value)[] Parameters(PlayerProfileAssetConfigDto? asset)
        {
            if (asset?.extraData is not { } extra) return [];
            List<(string, object?)> parameters = [];
            if (extra.type == PlayerProfileAssetExtraDataType.FactionUnlock)
                parameters.AddRange([("TARGET_AMOUNT", extra.target), ("FACTION_NAME", Units.FactionNameTerm(extra.factionId ?? ""))]);
            if (asset.type == PlayerProfileAssetType.Ornament && !string.IsNullOrEmpty(extra.unitId)) parameters.Add(("UNIT_NAME", Units.UnitShortNameTerm(extra.unitId)));
            if (extra.type == PlayerProfileAssetExtraDataType.CampaignChest) parameters.Add(("CAMPAIGN", CampaignTitleTerm(extra.campaignId ?? "", extra.campaignType)));
            return [.. parameters];
        }
    }
}
