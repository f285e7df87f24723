using KalnMeta;

namespace KalnClient;

public sealed partial class ShowWhereToFindPopupCommand
{
    /// <summary>What the player was about when something was missing.</summary>
    /// <param name="IsPrimaryAbility">None when it is not for an ability.</param>
    public sealed record WhereToFindOrigin(IUnitModel? Unit = null, bool? IsPrimaryAbility = null, bool FromResourceCrafting = false)
    {
        public static WhereToFindOrigin Empty() => new();
        public static WhereToFindOrigin ForUnit(IUnitModel unit) => new(unit);
    }
}
