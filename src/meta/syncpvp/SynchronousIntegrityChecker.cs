using System.Text;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Computes a hash of everything that a battle reports between two actions, so that two devices can compare their battles.</summary>
public class SynchronousIntegrityChecker : IStreamCacheListener
{
    private readonly StringBuilder _deltaChanges = new();

    public void OnStreamCacheLineAdded(string line) => _deltaChanges.Append(line);
    public void OnStreamCacheRootGroupFinished(string group) { }

    /// <summary>Returns the hash and begins the next one.</summary>
    public string CalculateHash()
    {
        var hash = Md5.CreateMd5(_deltaChanges.ToString());
        Clear();
        return hash;
    }

    public void Clear() => _deltaChanges.Clear();
}
