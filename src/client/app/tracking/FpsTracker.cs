/*
 * Times the frames of a screen from the moment BeginContext gets its name until the minimum
 * collection time has passed, then hands one report to ITracking. Init has to come first, because
 * BeginContext ignores names while there is no tracker. StartFrame gathers the lengths, sends the
 * report and clears the context, so it stays idle until the next BeginContext.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Measures the frame rate of each screen, and reports it once when the screen was shown for a while.</summary>
public sealed class FpsTracker
{
    private static FpsTracker? _singletonInstance;

    private ITracking? _tracking;
    private Time<Milliseconds> _minCollectionTime;
    private long _sendTime;
    private string? _prevContext;
    private string? _context;
    private long _lastTimeStamp = -1;
    private long _highestFrameLength;
    private int _numFrames;
    private long _accumFrameLengths;

    public static FpsTracker GetSingleton() => _singletonInstance ??= new FpsTracker();

    public void Init(ITracking tracking, Time<Milliseconds> minCollectionTime) => (_tracking, _minCollectionTime) = (tracking, minCollectionTime);

    /// <param name="name">A short name of the present screen.</param>
    public void BeginContext(string? name)
    {
        if (name == null || _tracking == null || name == _context) return;
        if (_context != null) _prevContext = _context;
        _context = name;
        _accumFrameLengths = 0;
        _numFrames = 0;
        _lastTimeStamp = -1;
        _highestFrameLength = 0;
    }

    /// <param name="currentTime">The real time in milliseconds since the start of the program.</param>
    public void StartFrame(long currentTime)
    {
        if (_context == null) return;
        // The first frame only sets the baseline, since a length needs two timestamps; the
        // collection time therefore counts from this frame and not from BeginContext.
        if (_lastTimeStamp == -1)
        {
            _lastTimeStamp = currentTime;
            _sendTime = currentTime + _minCollectionTime.ToLong();
            return;
        }
        var length = currentTime - _lastTimeStamp;
        _lastTimeStamp = currentTime;
        _accumFrameLengths += length;
        _numFrames++;
        _highestFrameLength = Math.Max(_highestFrameLength, length);
        if (_tracking == null || currentTime < _sendTime || _highestFrameLength <= 0) return;

        var context = _prevContext == null ? _context : _prevContext + "/" + _context;
        // A longest frame of 40 ms gives a minimum of 1000 / 40 = 25, and 60 frames in 1200 ms
        // give an average of 50.
        _tracking.Fps(context, (int)(1000 / _highestFrameLength), (int)(_numFrames * 1000L / _accumFrameLengths));
        _prevContext = _context;
        _context = null;
    }
}
