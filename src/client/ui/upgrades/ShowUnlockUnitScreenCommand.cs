using KalnMeta;

namespace KalnClient;

public sealed partial class ShowUnlockUnitScreenCommand
{
    /// <summary>A hero that waits to be shown.</summary>
    public struct UnitInfo
    {
        public IUnitModel Unit;
    }
}
