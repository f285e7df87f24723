using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class RewardWidget
{
    /// <summary>Options for the tile of a reward.</summary>
    public record struct Options
    {
        public enum AmountVisibilityOptions { ShowAmountDependingOnReward = 0, AlwaysShowAmount = 1, NeverShowAmount = 2, ShowMinMaxAmountOrXpBookName = 3, ShowAsVariableAmount = 4 }
        public enum ProbabilityVisibilityOptions { NeverShowProbability = 0, AlwaysProbability = 1 }
        public record struct CustomMaterial(Material Material);

        public AmountVisibilityOptions AmountVisibility;
        public ProbabilityVisibilityOptions ProbabilityVisibility;
        public CustomMaterial? CustomIconMaterial;

        /// <summary>Whether items and upgrades have no dot for a possible improvement.</summary>
        public bool HideGreenDot;

        /// <summary>Whether upgrades that the player does not have yet show a dot when a hero needs them, even if the hero's level is still too low.</summary>
        public bool AllowRedDot;

        /// <summary>Whether upgrades that the player does not have yet show a dot when a hero could apply them now.</summary>
        public bool ShowGreenWish;

        /// <summary>Whether an uncertain reward tells so in words.</summary>
        public bool SaysChance;

        /// <summary>The rarity; null for that of the reward. A block at the portal may have shown another one.</summary>
        public Rarity? Rarity;

        /// <summary>Whether the name is shown even if the picture is clear.</summary>
        public bool SaysName;
        public bool ShowCheckmark;

        /// <summary>Whether a bar shows the shards of a locked hero, including this reward. Only the first one is animated.</summary>
        public bool ShowLockedUnitAnimatedShardsProgressBar, ShowLockedUnitShardsProgressBar;
        public bool ShowGreyedOut;

        /// <summary>The faction of the event to which the currency belongs; null for the present event.</summary>
        public string? FactionId;

        /// <summary>The mark for a reward of several to choose from; null for the tile's own.</summary>
        public SceneObject? OverrideDraftRewardIndicator;
    }
}
