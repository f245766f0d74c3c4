/*
 * Compresses two channels of samples into an Ogg Vorbis file held in memory. The samples pass in
 * chunks through the analysis into blocks, the blocks become packets, and the stream gathers the
 * packets into pages, which WritePages appends to the string. The right channel must hold at least
 * as many samples as the left, whose size sets the length.
 */
#include "ogg_writer.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <stdexcept>

namespace pack {
namespace {

constexpr float kQuality = 0.4f;  // about 128 kbit a second

void WritePages(ogg_stream_state& stream, int (*next)(ogg_stream_state*, ogg_page*), std::string& file) {
  for (ogg_page page; next(&stream, &page) != 0;) {
    file.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
    file.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
  }
}

}  // namespace

std::string WriteOgg(const Samples& left, const Samples& right) {
  vorbis_info info;
  vorbis_info_init(&info);
  if (vorbis_encode_init_vbr(&info, 2, kSampleRate, kQuality) != 0)
    throw std::runtime_error("it cannot be compressed");
  vorbis_comment comment;
  vorbis_comment_init(&comment);
  vorbis_dsp_state analysis;
  vorbis_analysis_init(&analysis, &info);
  vorbis_block block;
  vorbis_block_init(&analysis, &block);
  ogg_stream_state stream;
  ogg_stream_init(&stream, 1);  // always the same number: equal sounds give equal files

  std::string file;
  ogg_packet headers[3];
  vorbis_analysis_headerout(&analysis, &comment, &headers[0], &headers[1], &headers[2]);
  for (ogg_packet& header : headers) ogg_stream_packetin(&stream, &header);
  // Flushing closes the page early, because the Ogg Vorbis format wants the audio to begin on a
  // fresh page.
  WritePages(stream, &ogg_stream_flush, file);

  constexpr size_t kAtOnce = 4096;
  for (size_t at = 0, count = 1; count > 0; at += count) {
    // 10000 samples go in as 4096, 4096, 1808 and 0. The 0 makes the encoder release its last
    // blocks, so the loop must run that once more.
    count = std::min(kAtOnce, left.size() - at);  // 0 ends the file
    float** room = vorbis_analysis_buffer(&analysis, kAtOnce);
    std::copy_n(left.data() + at, count, room[0]);
    std::copy_n(right.data() + at, count, room[1]);
    vorbis_analysis_wrote(&analysis, static_cast<int>(count));
    while (vorbis_analysis_blockout(&analysis, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      for (ogg_packet packet; vorbis_bitrate_flushpacket(&analysis, &packet) != 0;)
        ogg_stream_packetin(&stream, &packet);
      WritePages(stream, &ogg_stream_pageout, file);
    }
  }

  // The info goes last, since the analysis state points to it.
  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&analysis);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  return file;
}

}  // namespace pack
