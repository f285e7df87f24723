using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class RewardWidget
{
    /// <summary>What a tile shows beyond the plain reward.</summary>
    public record struct Options
    {
        public enum AmountVisibilityOptions { ShowAmountDependingOnReward = 0, AlwaysShowAmount = 1, NeverShowAmount = 2, ShowMinMaxAmountOrXpBookName = 3, ShowAsVariableAmount = 4 }
        public enum ProbabilityVisibilityOptions { NeverShowProbability = 0, AlwaysProbability = 1 }
        public record struct CustomMaterial(Material Material);

        public AmountVisibilityOptions AmountVisibility;
        public ProbabilityVisibilityOptions ProbabilityVisibility;
        public CustomMaterial? CustomIconMaterial;

        /// <summary>Items and upgrades do not tell that they make somebody better.</summary>
        public bool HideGreenDot;

        /// <summary>Upgrades that are not the player's yet tell that a hero waits for them, also one whose level is still too low.</summary>
        public bool AllowRedDot;

        /// <summary>The same, but only where somebody can take them now.</summary>
        public bool ShowGreenWish;

        /// <summary>What may not come says so in words.</summary>
        public bool SaysChance;

        /// <summary>In place of the reward's own: a box from the portal has promised it.</summary>
        public Rarity? Rarity;

        /// <summary>Also what has a picture of its own is named.</summary>
        public bool SaysName;
        public bool ShowCheckmark;

        /// <summary>How far the shards of a hero whom the player does not have yet are with this reward. The other one does not run up.</summary>
        public bool ShowLockedUnitAnimatedShardsProgressBar, ShowLockedUnitShardsProgressBar;
        public bool ShowGreyedOut;

        /// <summary>Whose event the money is for; none for the current one.</summary>
        public string? FactionId;

        /// <summary>Is shown in place of the tile's own sign when the reward lets the player choose.</summary>
        public SceneObject? OverrideDraftRewardIndicator;
    }
}
